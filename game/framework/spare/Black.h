#pragma once
#include "engine/scene/Component.h"

namespace duskvale {

// Greys out everything that is active at and below its object.
class Black : public engine::Component {
  public:
    bool isBlack() const { return _isBlack; }
    void isBlack(bool value);

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;

  private:
    bool _isBlack = false;
};

}  // namespace duskvale
