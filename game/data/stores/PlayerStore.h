#pragma once
#include <algorithm>
#include <memory>
#include <vector>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/IStorable.h"
#include "game/framework/save/PlayerPrefsTools.h"

namespace duskvale {

// One block of the player's data: the game's copy of what the server keeps, saved on the device.
//
// Queries are static and answer with a default while no player is logged in. Writers take what the server sends; most
// end with Changed: the store is saved, then its event is sent at once. Records are replaced, never altered, so that
// whoever holds one keeps what he saw.
template <class T>
class PlayerStore : public IStorable {
  public:
    // Null until the player's stores are loaded (see DataManager), and once he has left.
    static inline std::shared_ptr<T> Instance;

    // The server's number of this block; it sends what has changed since.
    int version = 0;

    void LoadSuc() override { Publish(); }

    // The next flush writes the store as it is now.
    void Save() {
        // Saving into a node that is not registered yet loads its old file. That must neither take this object's place
        // nor destroy it.
        const std::shared_ptr<T> current = Instance;
        PlayerPrefsTools::Save(*this);
        if (current.get() == this) Publish();
    }

  protected:
    // Of a template only what is used exists.
    PlayerStore() { static_cast<void>(&reset); }

    // The store to write into. A block that comes before the stores are loaded starts a new one.
    static T& Loaded() {
        if (!Instance) Instance = std::make_shared<T>();
        return *Instance;
    }

    template <class Event>
    void Changed(int newVersion) {
        version = newVersion;
        Save();
        EM::Send(Event{});
    }

  private:
    static inline const ResetWithPlayer reset{Instance};

    void Publish() { Instance = std::static_pointer_cast<T>(this->shared_from_this()); }
};

// Marks by id. Ids may have gaps, so a list reaches to the highest id.
template <class Table>
std::size_t RoomForIds(const Table& table) {
    int highest = 0;
    for (const auto& [id, record] : table) highest = std::max(highest, id);
    return static_cast<std::size_t>(highest) + 1;
}

// The mark of an id, 0 outside the list.
inline int MarkOf(const std::vector<int>& marks, int id) {
    return id >= 0 && static_cast<std::size_t>(id) < marks.size() ? marks[static_cast<std::size_t>(id)] : 0;
}

// The place of an id's mark, for which the list grows as needed. Null for an id that makes no sense.
inline int* PlaceOf(std::vector<int>& marks, int id) {
    constexpr int senseless = 1000000;
    if (id < 0 || id >= senseless) return nullptr;
    const auto place = static_cast<std::size_t>(id);
    if (place >= marks.size()) marks.resize(place + 1);
    return &marks[place];
}

}  // namespace duskvale
