#include "game/app/StartGame.h"

#include <memory>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "game/app/RunPreview.h"
#include "game/framework/Components.h"
#include "game/framework/GlobalVolumeManager.h"
#include "game/framework/SoundManager.h"

namespace duskvale {

void StartGame(engine::Engine& engine) {
    SoundManager::findClip = [sounds = engine.assets().LoadBundleNow("audios")](const std::string& name) {
        return sounds ? sounds->FindSound(name) : nullptr;
    };
    AddFrameworkComponents();
    engine::Object& services = engine.scene().root().AddChild("services");
    services.Add<SoundManager>();
    services.Add<GlobalVolumeManager>();
    RunPreview::Open(engine.scene().root());
}

}  // namespace duskvale
