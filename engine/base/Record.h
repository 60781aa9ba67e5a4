#pragma once
#include "engine/base/JsonMembers.h"
