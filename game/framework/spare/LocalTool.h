#pragma once
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"

namespace duskvale {

// Whole objects in files of their own, each under a key. A short digest shows which ones were changed by hand.
class LocalTool {
  public:
    // Whoever changes them cannot read the older files.
    static inline std::string keyText = "dusk-vale-key";
    static inline std::string saltText = "the-lanterns-of-the-valley";
    // Files of the data folder: enciphered, and refused when their digest is wrong.
    static inline bool isEncrypt = false;
    static inline bool isCheck = false;

    // ---- The data folder

    static std::string GetString(const std::string& key);  // empty when there is none
    static void SetString(const std::string& key, const std::string& text);
    static void DeleteKey(const std::string& key);
    // The object needs a member "time", which holds the digest.
    template <class T>
    static void SetObj(const std::string& key, const T& object) {
        SetJson(key, engine::ToJson(object));
    }
    // An object of a class with a member "time"; none when the file is missing, damaged or refused.
    template <class T>
    static std::shared_ptr<T> GetObj(const std::string& key) {
        return Make<T>(GetJson(key));
    }

    // ---- The save folder: always enciphered and checked

    template <class T>
    static void Save(const std::string& name, const T& object) {
        SaveJson(name, engine::ToJson(object));
    }
    // A new object when there is no good one.
    template <class T>
    static std::shared_ptr<T> ReadData(const std::string& name) {
        std::shared_ptr<T> read = Make<T>(ReadJson(name));
        return read ? read : std::make_shared<T>();
    }

  private:
    static std::string getK(const std::string& key);
    static std::string getPath(const std::string& key);
    static std::string Digest(std::string_view json);

    // Null where there is nothing good.
    static engine::Json GetJson(const std::string& key);
    static void SetJson(const std::string& key, engine::Json object);
    static engine::Json ReadJson(const std::string& name);
    static void SaveJson(const std::string& name, const engine::Json& object);
    static void Failed(const std::string& name, const std::exception& error);

    template <class T>
    static std::shared_ptr<T> Make(const engine::Json& json) {
        if (json.is_null()) return nullptr;
        auto object = std::make_shared<T>();
        try {
            engine::FromJson(json, *object);
        } catch (const std::exception& error) {
            Failed("", error);
            return nullptr;
        }
        return object;
    }
};

}  // namespace duskvale
