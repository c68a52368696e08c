# The sounds are made from the notes in resources/Sound, under the clip names of the sheets.
# Their maker takes no part in the sanitizers: its seconds count in every build.
set(maker "${PROJECT_SOURCE_DIR}/generators/sounds")
add_executable(soundgen "${maker}/main.cpp" "${maker}/score.cpp" "${maker}/instruments.cpp" "${maker}/mix.cpp"
  "${PROJECT_SOURCE_DIR}/src/data/csv/csv_reader.cpp")
target_include_directories(soundgen PRIVATE "${PROJECT_SOURCE_DIR}/src")
target_precompile_headers(soundgen PRIVATE cmake/common.h)
target_compile_options(soundgen PRIVATE -O2 -Wall -Wextra -Wno-missing-field-initializers)
target_link_libraries(soundgen PRIVATE fmt::fmt)

set(made "${PROJECT_BINARY_DIR}/sounds.made")
file(GLOB sources CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Sound/*.txt")
foreach(sheet Sfx BGM Speech)
  list(APPEND sources "${PROJECT_SOURCE_DIR}/resources/CSV/${sheet}.csv")
endforeach()
add_custom_command(
  OUTPUT "${made}"
  COMMAND soundgen "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS soundgen ${sources}
  COMMENT "Making the sounds" VERBATIM)
add_custom_target(sounds DEPENDS "${made}")
add_dependencies(${ROOM} sounds)
