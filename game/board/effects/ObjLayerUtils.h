#pragma once
#include <vector>

#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Keeps effects inside the list of the bestiary while that is open, and lets them shine everywhere else.
class ObjLayerUtils : public engine::Component {
  public:
    // To be called whenever the book or a run opens; nothing changes in between.
    static void ResetLayer();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override { _ins = *this; }

  private:
    static inline engine::Ref<ObjLayerUtils> _ins;
    // Those that everybody shares. One without "_StencilComp" is left alone.
    std::vector<engine::MaterialPtr> effectMaterials;
};

}  // namespace duskvale
