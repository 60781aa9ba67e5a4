#pragma once
#include <array>

#include "game/ui/SoulHelp.h"
#include "game/ui/title/LegalInformation.h"

namespace engine {
class Toggle;
}

namespace duskvale {

// The legal texts, each on its tab.
class Yinsi : public SoulHelp {
  public:
    static inline const UICfg info{.name = "Yinsi", .path = "yinsi", .layer = 5};

    static void Open(LegalInfoType type);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    std::array<engine::Ref<engine::Toggle>, 3> tabs;  // by LegalInfoType
};

}  // namespace duskvale
