#pragma once

namespace engine::gl {

// Counts the OpenGL contexts of the process, so that a texture kept beyond its renderer's life is not mistaken for
// one of the next renderer's. 0: there is none now.
int CurrentContext();
void EnterContext();
void LeaveContext();

}  // namespace engine::gl
