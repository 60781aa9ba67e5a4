#pragma once

namespace duskvale {

// A little room on the disk that the saves keep for the moment when there is no other: what must not be lost then, as a
// victory that waits for the server, still finds its place.
class Reserve {
  public:
    // Takes the room, or as much of it as there is.
    static void Fill();
    // False when there was none.
    static bool Release();
};

}  // namespace duskvale
