#pragma once

namespace duskvale {

class UIButton;
class Window;

// The button closes the window, and so does a tap beside it. For OnCreated.
void CloseWith(UIButton& button, Window& window);

}  // namespace duskvale
