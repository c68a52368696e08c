# The lands and templates of the world map's pages are made from chapters.txt, among the generated resources.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(maker "${CMAKE_CURRENT_LIST_DIR}")
set(made "${PROJECT_BINARY_DIR}/worldmap.made")
file(GLOB grounds CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Lands/Battlefield*.json")
notice_lost(grounds)
add_custom_command(
  OUTPUT "${made}"
  COMMAND Python3::Interpreter -B "${maker}/worldmap.py" "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS "${maker}/worldmap.py" "${maker}/chapters.txt" ${grounds} "${PROJECT_SOURCE_DIR}/resources/CSV/MapLevel.csv"
  COMMENT "Making the world map" VERBATIM)
add_custom_target(worldmap DEPENDS "${made}")
makes_resources(worldmap "${made}")
