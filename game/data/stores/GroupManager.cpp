#include "game/data/stores/GroupManager.h"

#include "game/framework/base/Session.h"

namespace duskvale {

int GroupManager::allCardScore = 0;
static const ResetWithPlayer reset(GroupManager::allCardScore);

}  // namespace duskvale
