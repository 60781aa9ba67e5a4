#include "game/ui/UiComponents.h"

#include "engine/assets/Components.h"
#include "game/ui/lobby/AdventurePanel.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/MainUI.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/lobby/ShiBanBtn.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/title/AccountWindows.h"
#include "game/ui/title/ChangeServerPanel.h"
#include "game/ui/title/IndexPanel.h"
#include "game/ui/title/SoulHelp.h"

namespace duskvale {

void AddUiComponents() {
    using engine::Components;
    Components::Add<AdventurePanel>("AdventurePanel");
    Components::Add<ChangeServerPanel>("ChangeServerPanel");
    Components::Add<EndlessLobbyBtn>("EndlessLobbyBtn");
    Components::Add<GameServerItem>("GameServerItem");
    Components::Add<IndexPanel>("IndexPanel");
    Components::Add<LobbyWindow>("LobbyWindow");
    Components::Add<MainUI>("MainUI");
    Components::Add<NameSelectItem>("NameSelectItem");
    Components::Add<NameSelectPanel>("NameSelectPanel");
    Components::Add<ShiBanBtn>("ShiBanBtn");
    Components::Add<SoulHelp>("SoulHelp");
    Components::Add<StartPanel>("StartPanel");
    Components::Add<StoryController>("StoryController");
    Components::Add<StoryStartPanel>("StoryStartPanel");
    Components::Add<TavikLoginPanel>("TavikLoginPanel");
    Components::Add<TavikShiming>("TavikShiming");
    Components::Add<TavikTrueName>("TavikTrueName");
}

}  // namespace duskvale
