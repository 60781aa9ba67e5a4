#include "game/framework/ResLoadManager.h"

#include <deque>
#include <map>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/framework/FM.h"
#include "game/framework/RM.h"

namespace duskvale {
namespace {

struct LoadNode {
    std::vector<ResLoadManager::ResConfig> cfg;
    std::function<void(const ResLoadManager::BundleList&)> onComplete;
    std::function<void(float)> onUpdate;
    ResLoadManager::BundleList result;  // as many as are done
};

struct State {
    std::map<std::string, std::shared_ptr<engine::Bundle>> loadCompleted;
    std::deque<std::shared_ptr<LoadNode>> waitingLoading;  // the first one is being loaded
    bool loading = false;
    int life = 0;  // what was asked for before a reset is not listened to
};

State& Now() {
    static State state;
    return state;
}

// At once: a window may open while the rest of the group still loads.
void Register(const ResLoadManager::ResConfig& cfg, const std::shared_ptr<engine::Bundle>& bundle) {
    for (const ResLoadManager::ResItem& item : cfg.caches)
        if (item.type == ResLoadManager::ResType::Sprite && item.name == bundle->name()) RM::AddAtlas(bundle);
    RM::AddBundle(bundle);
}

void Next();

void LoadComplete(const std::shared_ptr<engine::Bundle>& bundle) {
    LoadNode& node = *Now().waitingLoading.front();
    const ResLoadManager::ResConfig& cfg = node.cfg[node.result.size()];
    if (bundle)
        Register(cfg, bundle);
    else
        engine::Log::Error("ab加载失败,name:" + cfg.path);
    node.result.push_back(bundle);
}

void Next() {
    State& now = Now();
    while (!now.waitingLoading.empty()) {
        const std::shared_ptr<LoadNode> node = now.waitingLoading.front();
        if (node->result.size() == node->cfg.size()) {
            now.waitingLoading.pop_front();
            FM::Nextframe([node] {
                if (node->onComplete) node->onComplete(node->result);
            });
            continue;
        }
        const std::string path = node->cfg[node->result.size()].path;
        if (const auto known = now.loadCompleted.find(path); known != now.loadCompleted.end()) {
            LoadComplete(known->second);
            continue;
        }
        now.loading = true;
        const int life = now.life;
        engine::Engine::Get().assets().LoadBundle(
            path,
            [node, life](float part) {
                if (life != Now().life || !node->onUpdate) return;
                node->onUpdate((static_cast<float>(node->result.size()) + part) / static_cast<float>(node->cfg.size()));
            },
            [path, life](std::shared_ptr<engine::Bundle> bundle) {
                if (life != Now().life) return;
                // A failed one may be there the next time.
                if (bundle) Now().loadCompleted[path] = bundle;
                LoadComplete(bundle);
                Next();
            });
        return;
    }
    now.loading = false;
}

}  // namespace

void ResLoadManager::LoadGroup(std::vector<ResConfig> cfgs, std::function<void(const BundleList&)> onComplete,
                               std::function<void(float)> onProcess) {
    if (cfgs.empty()) throw std::invalid_argument("资源加载数量必须 > 0");
    Now().waitingLoading.push_back(
        std::make_shared<LoadNode>(LoadNode{std::move(cfgs), std::move(onComplete), std::move(onProcess), {}}));
    if (!Now().loading) Next();
}

bool ResLoadManager::CheckList(const std::vector<ResConfig>& cfgs) {
    for (const ResConfig& cfg : cfgs)
        if (!Now().loadCompleted.contains(cfg.path)) return false;
    return true;
}

void ResLoadManager::Unloaded(const std::string& path) {
    Now().loadCompleted.erase(path);
}

void ResLoadManager::Reset() {
    const int life = Now().life + 1;
    Now() = {};
    Now().life = life;
}

}  // namespace duskvale
