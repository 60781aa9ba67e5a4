#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "engine/base/JsonMembers.h"
#include "game/framework/base/OrderedMap.h"

namespace engine {
class HttpClient;
}

namespace duskvale {

struct ConfigVersion {
    std::string path;
    int ver = 10;
};

struct ConfigSynced {
    static constexpr const char* Name = "GameConfigSyncComplete";
};

// The configuration bundle: downloaded from the server at every start, decoded into its tables, and handed out table
// by table, each once, to the holder that keeps it.
class GameConfig {
  public:
    // What the sync needs from outside, so that it runs without a network or windows.
    struct Outside {
        // Fetches a text: calls `done` once, later, with the body, or with null when it failed.
        std::function<void(const std::string& url, std::function<void(const std::string* body)> done)> fetch;
        // A bundle that lacks one of these is no better than none.
        std::vector<std::string> tables;
        // Tells the player; `closed` runs when he has read it. May be empty.
        std::function<void(const std::string& text, std::function<void()> closed)> confirm;
    };
    static Outside outside;
    // Fetches through this client, which must outlive the sync.
    static void FetchWith(engine::HttpClient& client);

    // Tells the bundle by which the game plays from others.
    static std::string digest;

    static const std::string cfgFile;
    static const std::string verFile;

    // Downloads the bundle, trying again until it succeeds, then sends ConfigSynced.
    static void SyncConfig();
    static void LoadConfig();
    static void ClearCache();
    // Decodes a bundle and announces it; throws when it is no bundle.
    static void ParseCfg(const std::string& body);

    // A whole table as T; false when there is none.
    template <class T>
    static bool LoadCfg(const std::string& key, T& table) {
        return Take(key, false, [&table](const engine::Json& json) { table = engine::FromJson<T>(json); });
    }
    // A table of keyed records, under their ids in table order. Of a repeated id the last record holds.
    template <class Key, class T>
    static OrderedMap<Key, T> LoadKeyed(const std::string& key) {
        OrderedMap<Key, T> map;
        Take(key, true, [&map](const engine::Json& json) {
            for (T& record : engine::FromJson<std::vector<T>>(json)) {
                const Key id = record.Id();
                map.insert_or_assign(id, std::move(record));
            }
        });
        return map;
    }

    // The tables that the program reads; each FromBundle adds its own.
    static std::vector<std::string>& Tables();
    // Whether a bundle is there.
    static bool IsReady();

  private:
    static bool Take(const std::string& key, bool keyed, const std::function<void(const engine::Json&)>& read);
};

}  // namespace duskvale
