#pragma once
#include <functional>

namespace duskvale {

class UIButton;
class Window;

// The way out of a window: its button, a tap beside it and the back key do the same. For OnCreated.
void CloseWith(UIButton& button, Window& window);
// The same for a window that does not simply close.
void LeaveWith(UIButton& button, Window& window, std::function<void()> leave);

// The back key: taps the button that leads back from what the player sees (`UIButton::leadsBack`), as long as nothing
// covers it. False where there is none.
bool GoBack();

}  // namespace duskvale
