#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// A class whose object is kept in a save node (see PlayerPrefsTools). LoadSuc is where the loaded object takes its
// place, since the save system does not keep it:
//
//     void LoadSuc() override { Instance = std::static_pointer_cast<UserCardsData>(shared_from_this()); }
class IStorable : public std::enable_shared_from_this<IStorable> {
  public:
    IStorable();
    IStorable(const IStorable&) = default;
    IStorable& operator=(const IStorable&) = default;
    virtual ~IStorable() = default;

    // What is saved, for writing and for reading (see engine/base/JsonMembers.h).
    virtual void Members(engine::JsonMembers& json) = 0;

    virtual void BeforeLoad() {}
    virtual void LoadSuc() = 0;
    virtual void EndLoad() {}

    std::string save_time_1946_2_28;

  private:
    friend class PlayerPrefsTools;
    // The user who was current when the object was made. It is never saved for another one.
    std::optional<std::int32_t> ownerId;
};

}  // namespace duskvale
