# room(name folder dependencies...): a library of all sources below the folder, and, where tests/<folder> or
# benchmarks exist, its test program "test_<name>" and its benchmark "bench_<name>".
function(room name folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${ARGN})

  string(REGEX REPLACE "^game/" "" test_folder ${folder})
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS tests/${test_folder}/*Test.cpp)
  if(tests)
    add_executable(test_${name} ${tests} ${leak_helpers})
    target_link_libraries(test_${name} PRIVATE ${name} GTest::gmock GTest::gtest_main)
    add_test(NAME ${name} COMMAND test_${name} --gtest_output=xml:reports/${name}.xml
      WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
  endif()
  file(GLOB_RECURSE benches CONFIGURE_DEPENDS tests/${test_folder}/*Bench.cpp)
  if(benches AND NOT DUSKVALE_SANITIZE)  # sanitizers would measure themselves
    add_executable(bench_${name} ${benches})
    target_link_libraries(bench_${name} PRIVATE ${name} benchmark::benchmark_main)
  endif()
endfunction()

# program(name main dependencies...): an executable.
function(program name main)
  add_executable(${name} ${main})
  target_link_libraries(${name} PRIVATE ${ARGN})
endfunction()
