# Long trials against damage of all kinds, which nobody waits for at each test: build/trials --gtest_filter=Files.*
file(GLOB TRIALS CONFIGURE_DEPENDS tests/trials/*.cpp)
add_executable(trials ${TRIALS} tests/journeys/Game.cpp ${leak_helpers})
target_link_libraries(trials PRIVATE app server GTest::gtest)
add_dependencies(trials content duskvale-server)
