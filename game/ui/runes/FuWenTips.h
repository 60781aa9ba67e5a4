#pragma once
#include <string>

#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

struct FuWenData;

// The properties that a rune adds, one a line: their names and their values.
struct PropertyLines {
    explicit PropertyLines(const FuWenData& rune);
    std::string names, values;
};

// The bubble with a rune's properties, which points at its cell.
class FuWenTips : public engine::Component {
  public:
    void Show(const FuWenData& rune, int column);

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Object> propertys, arrow, empty;
};

}  // namespace duskvale
