#pragma once

namespace duskvale::pack {

struct WrittenTables;

// Reports what the tables, texts and pictures of the content, and the game's own lists of ids, say of each other and is
// not so.
void CheckReferences(WrittenTables&& tables);

}  // namespace duskvale::pack
