#pragma once
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"

namespace engine {
class Object;
}

namespace duskvale {

struct JiYiPartCfg;
struct StartRoleInfo;

// The pictures of cards. What a run will surely show lies on one texture, made when the run starts, so that the whole
// board is drawn at once. Everything else is still found, but drawn by itself.
class SceneResource {
  public:
    // A new run: first what it needs, then Merge().
    static void Clear();
    static void Add(const std::vector<int>& cards, const std::vector<int>& monsters);
    static void AddRole(const StartRoleInfo& role);
    static void AddLevelRes(const std::vector<const JiYiPartCfg*>& fragments);
    static void Merge();

    // None, with a line in the log, for an unknown name.
    static engine::SpritePtr GetSprite(const std::string& name);
    // What a template shows of these pictures, it shows from where the run has them.
    static void Adopt(engine::Object& made);
    // The picture of a character of a number: a digit or one of + - . = & * / ?, as GetSprite().
    static engine::SpritePtr GetGlyph(char character);
};

}  // namespace duskvale
