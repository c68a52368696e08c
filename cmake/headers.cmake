# Every header compiles by itself: this target fails on one that uses what it does not include. Clang reads all of them
# in one run, as parts of a module that see only what they include. That takes seconds; a run for each header takes
# twenty minutes of processor time. What a template of another header needs of a type that is only declared goes unseen.
get_property(rooms GLOBAL PROPERTY ROOMS)
file(GLOB_RECURSE headers CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/src/*.h")
foreach(room IN LISTS rooms)
  get_target_property(sources ${room} SOURCES)
  list(APPEND headers ${sources})  # those that the build makes
endforeach()
list(FILTER headers INCLUDE REGEX "[.]h$")
list(TRANSFORM headers REPLACE "(.+)" "  module \"\\1\" { header \"\\1\" export * }")
list(JOIN headers "\n" headers)
set(map "${PROJECT_BINARY_DIR}/generated/headers.modulemap")
file(CONFIGURE OUTPUT "${map}" CONTENT "module headers {\n${headers}\n}\n" @ONLY)

set_source_files_properties("${map}" PROPERTIES LANGUAGE CXX)
add_library(headers OBJECT "${map}")
target_link_libraries(headers PRIVATE ${rooms})
set_target_properties(headers PROPERTIES CXX_COMPILER_LAUNCHER "")  # the cache does not know modules
target_compile_options(headers PRIVATE -fmodules -fno-implicit-modules -fno-implicit-module-maps -fmodule-name=headers
  "SHELL:-Xclang -emit-module" "SHELL:-Xclang -x -Xclang c++-module-map" "SHELL:-Xclang -fmodules-local-submodule-visibility"
  "SHELL:-include nlohmann/json_fwd.hpp")  # which cannot be read twice
