# Icons and portraits are drawn from generators/icons/icons.txt, into the folder of the generated resources.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(maker "${PROJECT_SOURCE_DIR}/generators/icons")
set(shapes "${PROJECT_SOURCE_DIR}/node_modules/@iconify-json/game-icons/icons.json")
set(made "${PROJECT_BINARY_DIR}/icons.made")
add_custom_command(
  OUTPUT "${made}"
  COMMAND Python3::Interpreter -B "${maker}/icons.py" "${shapes}" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS "${maker}/icons.py" "${maker}/icons.txt" "${shapes}"
  COMMENT "Drawing the icons" VERBATIM)
add_custom_target(icons DEPENDS "${made}")
add_dependencies(${ROOM} icons)
makes_resources(icons "${made}")
