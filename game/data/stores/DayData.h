#pragma once
#include <map>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// Counters that start anew every day.
class DayData {
  public:
    int GetData(const std::string& key);
    void SetData(const std::string& key, int value);

    void Members(engine::JsonMembers& json);

  private:
    void CheckDay();

    int lastDay = 0;
    std::map<std::string, int> data;
};

}  // namespace duskvale
