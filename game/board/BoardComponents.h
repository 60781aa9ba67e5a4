#pragma once

namespace duskvale {

// Makes the classes of this room known to templates. Called once, before the first template is made.
void AddBoardComponents();

}  // namespace duskvale
