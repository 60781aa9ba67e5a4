# Target "content": turns the recipes of content/ into the bundles that the game loads, in <build>/content.
set(GLYPHS ${CMAKE_BINARY_DIR}/glyphs/icons.json)
add_custom_command(OUTPUT ${GLYPHS}
  COMMAND ${CMAKE_SOURCE_DIR}/tools/install-glyphs ${CMAKE_BINARY_DIR}/glyphs
  DEPENDS ${CMAKE_SOURCE_DIR}/tools/install-glyphs
  COMMENT "Installing the icon set" VERBATIM)

file(GLOB_RECURSE CONTENT_FILES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/*)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/content/stamp
  # The font library keeps what it has loaded, which is no leak of ours.
  COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:duskvale-pack> ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content ${GLYPHS}
  COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/content/server.json
    ${CMAKE_SOURCE_DIR}/content/texts/privacyPolicy.txt ${CMAKE_BINARY_DIR}/content
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/content/stamp
  DEPENDS duskvale-pack ${GLYPHS} ${CONTENT_FILES}
  COMMENT "Packing content" VERBATIM)
add_custom_target(content ALL DEPENDS ${CMAKE_BINARY_DIR}/content/stamp)
add_dependencies(test_pack content)  # it loads what was packed
