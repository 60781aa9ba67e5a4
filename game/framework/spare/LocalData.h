#pragma once
#include <memory>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// An object that is written to a file of its own now and then: those that wait are written together, at most every two
// minutes, and when the game may end. LocalTool::GetObj reads it.
class LocalData : public std::enable_shared_from_this<LocalData> {
  public:
    // `name` is the key of the file.
    explicit LocalData(std::string name) : name(std::move(name)) {}
    virtual ~LocalData() = default;

    // Every derived class calls this too.
    virtual void Members(engine::JsonMembers& json) { json("time", time); }

    // Lets it wait. It lives on until it is written.
    void Save();
    static void SaveAll();

    const std::string name;
    std::string time;  // the digest of the file
};

}  // namespace duskvale
