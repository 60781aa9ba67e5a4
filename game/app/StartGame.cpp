#include "game/app/StartGame.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "game/app/RunPreview.h"
#include "game/framework/Components.h"
#include "game/framework/GlobalVolumeManager.h"
#include "game/framework/RM.h"
#include "game/framework/SoundManager.h"

namespace duskvale {

void StartGame(engine::Engine& engine) {
    AddFrameworkComponents();
    for (const char* name : {"prefabs", "com_ui_atlas", "game_cards", "bg_atlas", "audios"}) {
        const RM::BundlePtr bundle = engine.assets().LoadBundleNow(name);
        RM::AddBundle(bundle);
        RM::AddAtlas(bundle);
    }
    engine::Object& services = engine.scene().root().AddChild("services");
    services.Add<SoundManager>();
    services.Add<GlobalVolumeManager>();
    RunPreview::Open(engine.scene().root());
}

void EndGame() {
    RM::Reset();
}

}  // namespace duskvale
