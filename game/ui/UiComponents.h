#pragma once

namespace duskvale {

// Makes the windows and views of this room known to the templates. Before the first of them is made.
void AddUiComponents();

}  // namespace duskvale
