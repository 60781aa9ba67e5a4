#pragma once

namespace duskvale::pack {

struct WrittenTables;

// Reports the classes, attributes and events of the tables that no code knows: they would do nothing, and say nothing.
// The game's code is looked for beside the content; where only the content is there, every name passes.
void CheckCodeNames(WrittenTables& tables);

}  // namespace duskvale::pack
