#pragma once
#include <functional>
#include <string>

namespace duskvale {

// The texts of the resource group "configs", by name. The start-up connects this to the loaded assets; until then,
// and for unknown names, there is no text.
class TextAssets {
  public:
    static std::function<const std::string*(const std::string& name)> find;
    static const std::string* Get(const std::string& name) { return find ? find(name) : nullptr; }
};

}  // namespace duskvale
