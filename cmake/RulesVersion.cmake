# The rules have the version of their text. A recorded match plays as it did only by the rules that it was played by.
# Run as a script it writes FILE for the sources of FOLDERS.
if(CMAKE_SCRIPT_MODE_FILE)
  set(all "")
  foreach(folder ${FOLDERS})
    file(GLOB_RECURSE sources ${folder}/*.cpp ${folder}/*.h)
    foreach(source ${sources})
      file(SHA256 ${source} text)
      string(APPEND all ${text})
    endforeach()
  endforeach()
  string(SHA256 version "${all}")
  file(CONFIGURE OUTPUT ${FILE} CONTENT [[#include "game/rules/match/RulesVersion.h"

const char* const duskvale::rulesVersion = "@version@";
]] @ONLY)
  return()
endif()

set(rules_folders ${CMAKE_SOURCE_DIR}/game/rules ${CMAKE_SOURCE_DIR}/game/data/config)
set(rules_version ${CMAKE_BINARY_DIR}/RulesVersion.cpp)
set(rules_sources "")
foreach(folder ${rules_folders})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
  list(APPEND rules_sources ${sources})
endforeach()
add_custom_command(OUTPUT ${rules_version} DEPENDS ${rules_sources} VERBATIM
  COMMAND ${CMAKE_COMMAND} "-DFOLDERS=${rules_folders}" -DFILE=${rules_version} -P ${CMAKE_CURRENT_LIST_FILE})
target_sources(rules PRIVATE ${rules_version})
