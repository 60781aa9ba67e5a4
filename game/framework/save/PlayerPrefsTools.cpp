#include "game/framework/save/PlayerPrefsTools.h"

#include <chrono>
#include <future>
#include <map>
#include <stdexcept>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/Reserve.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {
namespace {

using engine::Log;

constexpr std::int32_t flushInterval = 1000;

struct SaveNode {
    std::string folder;
    std::string fileName;
    std::int64_t interval;
    PlayerPrefsTools::OftenHandler oftenType;
    bool isGlobal;
    // The encoded object of the last save that was accepted.
    std::string savaData = {};
    // When the file was last written; 0 lets the next save pass at any time.
    std::int64_t lastSaveTime = 0;
    bool needsSave = false;

    void SetSaveData(const IStorable& data) {
        engine::Json json = engine::ToJson(data);
        savaData = isGlobal ? SerializeUtils::JsonSerialize(json) : Tools::EncodeStringData(json, false);
    }

    void Save() {
        lastSaveTime = TimeUtil::GetNowTime();
        FileUtil::SaveFile(folder, fileName, savaData);
    }
};

struct SavedClass {
    std::string nodeName;
    std::function<std::shared_ptr<IStorable>()> create;
};

// A text on its way to its file. Writing waits for the device, which takes longer than a frame may, so the writer
// gets its own copy and touches no node.
struct Write {
    std::string name;
    std::string folder;
    std::string fileName;
    std::string text;
    std::string failure = {};
};
using Writes = std::vector<Write>;

bool Carry(Write& write) {
    try {
        FileUtil::SaveFile(write.folder, write.fileName, write.text);
        return true;
    } catch (...) {
        write.failure = engine::CaughtText();
        return false;
    }
}

Writes Carry(Writes writes) {
    for (Write& write : writes)
        if (!Carry(write) && Reserve::Release() && Carry(write)) write.failure.clear();
    if (!writes.empty()) Reserve::Fill();
    return writes;
}

class State {
  public:
    ~State() {
        Flush();
        FM::DelDelay(timer);
    }

    void Flush() {
        if (writing.valid()) TakeBackFailures(writing.get());
        TakeBackFailures(Carry(TakeWaiting()));
    }
    void FlushEverySecond() {
        if (!timer) FlushLater(flushInterval);
    }
    void FlushSoon() {
        FM::DelDelay(timer);
        FlushLater(0);
    }

    std::map<std::string, SaveNode> nodes;
    std::map<std::type_index, SavedClass> classes;

  private:
    void FlushLater(std::int32_t ms) {
        constexpr std::int32_t busyPause = 20;
        timer = FM::Delay(ms, [this] { FlushLater(FlushInBackground() ? flushInterval : busyPause); });
    }
    // False while the one before still writes.
    bool FlushInBackground() {
        if (writing.valid()) {
            if (writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
            TakeBackFailures(writing.get());
        }
        Writes writes = TakeWaiting();
        if (!writes.empty())
            writing = std::async(std::launch::async, [writes = std::move(writes)] { return Carry(writes); });
        return true;
    }

    Writes TakeWaiting() {
        Writes writes;
        for (auto& [name, node] : nodes) {
            if (!node.needsSave) continue;
            node.needsSave = false;
            node.lastSaveTime = TimeUtil::GetNowTime();
            writes.push_back({name, node.folder, node.fileName, node.savaData});
        }
        return writes;
    }
    // What could not be written waits for the next flush.
    void TakeBackFailures(const Writes& writes) {
        for (const Write& write : writes) {
            if (write.failure.empty()) continue;
            Log::Error("保存数据[" + write.name + "]出现异常:" + write.failure);
            if (auto node = nodes.find(write.name); node != nodes.end()) node->second.needsSave = true;
        }
    }

    FM::Timer timer;
    std::future<Writes> writing;
};
PerGame<State> state;

struct User {
    std::optional<std::int32_t> id;

    ~User() {
        if (!id) return;
        state->Flush();
        std::erase_if(state->nodes, [](const auto& entry) { return !entry.second.isGlobal; });
    }
};
PerPlayer<User> user;

// The file's object, or a fresh one when the file is missing or damaged. A damaged file stays until the next save.
std::shared_ptr<IStorable> Load(const std::string& name, SaveNode& node, const SavedClass& type) {
    std::shared_ptr<IStorable> object = type.create();
    try {
        std::string text = FileUtil::ReadFile(node.folder + node.fileName).value_or("");
        if (text.empty()) {
            node.SetSaveData(*object);
            node.Save();
            return object;
        }
        // Never the content: it holds accounts and birthdays.
        Log::Info("加载数据" + name + ":" + std::to_string(text.size()));
        engine::Json json = node.isGlobal ? SerializeUtils::JsonDeserialize(text) : Tools::DecodeStringDataJson(text);
        if (json.is_null()) throw std::runtime_error("the file holds no object");
        engine::FromJson(json, *object);
        return object;
    } catch (...) {
        if (node.isGlobal) {
            Log::Error("load data " + name + " error:" + engine::CaughtText());
        } else {
            Log::Warning("加载数据" + name + "失败:" + engine::CaughtText());
        }
        return type.create();
    }
}

void HandOver(IStorable& object) {
    try {
        object.LoadSuc();
    } catch (...) {
        Log::Warning("调用数据 loadSuc 异常:" + engine::CaughtText());
    }
}

std::string UserFolder() {
    return Global::savePath + Global::serverFolder + std::to_string(*user->id) + "/";
}

}  // namespace

IStorable::IStorable() : ownerId(PlayerPrefsTools::NowUser()) {}

void PlayerPrefsTools::InitSaveNode(const std::string& name, std::type_index type, std::int64_t saveInterval,
                                    OftenHandler oftenHandler, bool isGlobal) {
    state->FlushEverySecond();
    if (state->nodes.contains(name)) {
        Log::Warning("重复初始化本地数据" + name);
        return;
    }
    if (!isGlobal && !user->id) throw std::logic_error("no user to save " + name + " for");
    SaveNode& node = state->nodes[name] =
        SaveNode{isGlobal ? Global::savePath : UserFolder(), Des::Md5(name), saveInterval, oftenHandler, isGlobal};

    // An object of a class that was never registered is saved all the same; it has nothing to load into.
    auto known = state->classes.find(type);
    if (known == state->classes.end()) return;
    HandOver(*Load(name, node, known->second));
}

void PlayerPrefsTools::ClearAll() {
    for (const auto& [type, saved] : state->classes) {
        if (state->nodes.contains(saved.nodeName)) HandOver(*saved.create());
    }
    for (auto& [name, node] : state->nodes) node.needsSave = false;
}

void PlayerPrefsTools::Save(const IStorable& data, bool saveNow) {
    Save(GetTypeName(typeid(data)), data, saveNow);
}

void PlayerPrefsTools::Save(const std::string& name, const IStorable& data, bool saveNow) {
    auto found = state->nodes.find(name);
    bool isGlobal = found != state->nodes.end() && found->second.isGlobal;
    if (!isGlobal && (!user->id || (data.ownerId && data.ownerId != user->id))) {
        Log::Warning("data of another user is not saved: " + name);
        return;
    }
    if (found == state->nodes.end()) {
        InitSaveNode(name, typeid(data), 100, OftenHandler::SaveInMemory, false);
        found = state->nodes.find(name);
    }
    SaveNode& node = found->second;
    if (saveNow) {
        node.lastSaveTime = 0;
    } else if (node.oftenType == OftenHandler::Ignore && TimeUtil::GetNowTime() < node.lastSaveTime + node.interval) {
        Log::Info("数据保存过于频繁,进行忽略:" + name);
        return;
    }
    node.SetSaveData(data);
    node.needsSave = true;
}

void PlayerPrefsTools::SaveSoon() {
    state->FlushSoon();
}

void PlayerPrefsTools::TrySaveAll() {
    state->Flush();
}

void PlayerPrefsTools::ResetNowUser(std::int32_t userId) {
    user.End();
    user->id = userId;
}

std::optional<std::int32_t> PlayerPrefsTools::NowUser() {
    return user->id;
}

void PlayerPrefsTools::AddTypeName(std::type_index type, const std::string& name, Factory factory) {
    state->classes[type] = {name, std::move(factory)};
}

std::string PlayerPrefsTools::GetTypeName(std::type_index type) {
    const auto known = state->classes.find(type);
    return known == state->classes.end() ? engine::TypeName(type) : known->second.nodeName;
}

}  // namespace duskvale
