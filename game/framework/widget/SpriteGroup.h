#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace duskvale {

// Makes all pictures, texts and digits below its object act as one: one opacity, one shift of their drawing order and
// one set of materials. Objects join and leave through Extends::SetParentInSpriteGroup; particles take part in the
// order only.
class SpriteGroup : public engine::Component {
  public:
    // What was shown last. -10 forces the next Alpha.
    float lastAlpha = 1;

    float Alpha() const { return alpha; }
    void Alpha(float value);

    // Lifts the whole group by `offset` above its usual order; 0 puts it back.
    void AddSortLayer(int offset);
    void ResetSortLayer() { AddSortLayer(0); }

    // While the group has materials, its members are drawn with the latest of them.
    void AddMaterial(const engine::MaterialPtr& material);
    void RemoveMaterial(const engine::MaterialPtr& material);
    // What members of that object name are drawn with while the group has no materials; all others then have their own.
    // Takes effect with the next change of the materials.
    void AddDefaultMaterial(const std::string& name, engine::MaterialPtr material);

    void ChildAdded(engine::Object& object);
    void ChildRemoved(engine::Object& object);

    void Describe(engine::Fields& fields) override;
    void OnCreate() override { Init(); }
    // Takes everything below the object as members. Runs by itself when the group is first shown.
    void Init();

  private:
    struct Member {
        engine::Ref<engine::Object> object;
        engine::MaterialPtr own;  // what it came with
    };
    void Join(engine::Object& object);
    void ApplyAlpha();
    void ApplyMaterials();
    engine::MaterialPtr MaterialOf(const Member& member) const;
    engine::MaterialPtr DefaultMaterialOf(const Member& member) const;

    bool inited = false;
    float alpha = 1;
    std::vector<engine::MaterialPtr> materials;
    std::vector<Member> children;
    std::map<std::string, engine::MaterialPtr> defaultMaterial;
};

}  // namespace duskvale
