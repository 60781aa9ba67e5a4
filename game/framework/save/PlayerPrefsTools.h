#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>

#include "game/framework/save/IStorable.h"

namespace duskvale {

// All data that the game keeps on the device. Each node has a name, a class and a file; a save is encoded at once and
// written by the next flush, which runs every second. The device's own node is plain JSON in the save folder, all
// others are packed text in the folder of the current user. After a crash every file holds its old or its new state.
class PlayerPrefsTools {
  public:
    // What a save does that comes within the node's interval after a write.
    enum class OftenHandler { SaveInMemory, Ignore };

    // Registers a node and loads it; the object reaches its class through LoadSuc.
    template <class T>
    static void InitSaveNode(const std::string& name, std::int64_t saveInterval = 100,
                             OftenHandler oftenHandler = OftenHandler::SaveInMemory, bool isGlobal = false) {
        AddTypeName<T>(name);
        InitSaveNode(name, typeid(T), saveInterval, oftenHandler, isGlobal);
    }

    // Saves the object into the node of its class. Every change needs its own call. With `saveNow` the save is never
    // ignored; it too waits for the next flush.
    static void Save(const IStorable& data, bool saveNow = false);
    static void Save(const std::string& name, const IStorable& data, bool saveNow = false);

    // Writes everything that waits, and returns when the device holds it: for moments after which the game may end
    // (pause, lost focus, quit). The flush of every second does the same without holding up the frame.
    static void TrySaveAll();

    // Gives every class its first values back and forgets the saves that wait. The files stay as they are until the
    // next save.
    static void ClearAll();

    // Lets the flush begin with the next frame, for what must not be lost.
    static void SaveSoon();

    // Writes the old user's saves, forgets his nodes, and turns to the folder of another.
    static void ResetNowUser(std::int32_t userId);
    static std::optional<std::int32_t> NowUser();

    template <class T>
    static void AddTypeName(const std::string& name) {
        AddTypeName(typeid(T), name, [] { return std::make_shared<T>(); });
    }
    // The node of a class; the class's own name when it has none.
    static std::string GetTypeName(std::type_index type);

  private:
    using Factory = std::function<std::shared_ptr<IStorable>()>;
    static void InitSaveNode(const std::string& name, std::type_index type, std::int64_t saveInterval,
                             OftenHandler oftenHandler, bool isGlobal);
    static void AddTypeName(std::type_index type, const std::string& name, Factory factory);
};

}  // namespace duskvale
