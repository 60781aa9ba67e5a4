#pragma once
#include <string>

namespace duskvale::server {

// The file that keeps the players has a copy beside it, "<file>.bak", which takes its place when it is damaged or gone.
class PlayersFile {
  public:
    // Before the file is opened. Answers what the player must know, or nothing when all is well. A damaged file is put
    // aside as "<file>.damaged". Throws SqlError while the file cannot be read at all.
    static std::string Rescue(const std::string& path);
    // Makes the copy anew. A failure is only logged: the one before stays.
    static void Copy(const std::string& path);
};

}  // namespace duskvale::server
