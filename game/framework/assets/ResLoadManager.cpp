#include "game/framework/assets/ResLoadManager.h"

#include <algorithm>
#include <deque>
#include <map>
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Callback.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

struct LoadNode {
    std::vector<ResLoadManager::ResConfig> cfg;
    std::function<void(const ResLoadManager::BundleList&)> onComplete;
    std::function<void(float)> onUpdate;
    ResLoadManager::BundleList result;  // as many as are done
};

// A bundle on its way.
struct Arrival {
    float part = 0;
    bool isThere = false;
    std::shared_ptr<engine::Bundle> bundle;  // none: it could not be loaded
};

struct State {
    std::map<std::string, std::shared_ptr<engine::Bundle>> loadCompleted;
    std::map<std::string, Arrival> arriving;
    std::deque<std::shared_ptr<LoadNode>> waitingLoading;  // the first one is being loaded
    bool loading = false;
    Lifetime life;
};

PerGame<State> state;

State& Now() {
    return *state;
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

void TellProgress() {
    const State& now = Now();
    if (now.waitingLoading.empty() || !now.waitingLoading.front()->onUpdate) return;
    const LoadNode& node = *now.waitingLoading.front();
    auto done = static_cast<float>(node.result.size());
    for (std::size_t i = node.result.size(); i < node.cfg.size(); ++i)
        if (const auto found = now.arriving.find(node.cfg[i].path); found != now.arriving.end())
            done += found->second.part;
    node.onUpdate(done / static_cast<float>(node.cfg.size()));
}

void Fetch(const std::string& path) {
    State& now = Now();
    if (now.loadCompleted.contains(path) || !now.arriving.try_emplace(path).second) return;
    // What a game asked for is no matter of the next one.
    const WeakOwner life = now.life;
    engine::Engine::Get().assets().LoadBundle(
        path,
        [path, life](float part) {
            if (!life.IsAlive()) return;
            Now().arriving[path].part = part;
            TellProgress();
        },
        [path, life](std::shared_ptr<engine::Bundle> bundle) {
            if (!life.IsAlive()) return;
            Now().arriving[path] = {1, true, std::move(bundle)};
            Next();
        });
}

// Hands over what has arrived, in the order of the group, and sees to it that the next bundles are on their way.
void Next() {
    // Pictures are decoded side by side; more at a time would only take more memory.
    constexpr std::size_t atOnce = 4;
    State& now = Now();
    while (!now.waitingLoading.empty()) {
        const std::shared_ptr<LoadNode> node = now.waitingLoading.front();
        const std::size_t at = node->result.size();
        if (at == node->cfg.size()) {
            now.waitingLoading.pop_front();
            FM::Nextframe([node] {
                if (node->onComplete) node->onComplete(node->result);
            });
            continue;
        }
        for (std::size_t i = at; i < std::min(at + atOnce, node->cfg.size()); ++i) Fetch(node->cfg[i].path);
        const std::string& path = node->cfg[at].path;
        if (const auto arrived = now.arriving.find(path); arrived != now.arriving.end()) {
            if (!arrived->second.isThere) {
                now.loading = true;
                return;
            }
            const std::shared_ptr<engine::Bundle> bundle = arrived->second.bundle;
            now.arriving.erase(arrived);
            // A failed one may be there the next time.
            if (bundle) now.loadCompleted[path] = bundle;
            LoadComplete(bundle);
        } else {
            LoadComplete(now.loadCompleted[path]);
        }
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

}  // namespace duskvale
