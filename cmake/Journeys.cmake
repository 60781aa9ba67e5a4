# The journeys of tests/journeys play the real program. One program holds them all; each file XJourney.cpp, with its
# tests in the suite X, is a test of its own for ctest.
file(GLOB JOURNEYS CONFIGURE_DEPENDS tests/journeys/*Journey.cpp)
add_executable(journeys ${JOURNEYS} tests/journeys/Game.cpp tests/journeys/Memory.cpp ${leak_helpers})
target_link_libraries(journeys PRIVATE app GTest::gtest_main)
add_dependencies(journeys content duskvale-server)
foreach(file ${JOURNEYS})
  get_filename_component(name ${file} NAME_WE)
  string(REGEX REPLACE "Journey$" "" suite ${name})
  add_test(NAME journey_${suite} COMMAND journeys --gtest_filter=${suite}.*:*/${suite}.*
    --gtest_output=xml:reports/journey_${suite}.xml WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
endforeach()
# The long ones begin first, the longest before all others, so that in the end nobody waits for them alone.
set_tests_properties(journey_Screens journey_Run journey_RunScreen journey_Match journey_MatchScreen journey_Lesson
  PROPERTIES LABELS slow COST 100)
set_tests_properties(journey_Lessons journey_MatchLobby PROPERTIES LABELS slow COST 200)
