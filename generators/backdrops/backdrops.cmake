# The backgrounds of the story's dialogues are painted from the world map's lands, among the generated resources.
set(maker "${CMAKE_CURRENT_LIST_DIR}")
add_executable(backdrops "${maker}/main.cpp")
link_rooms(backdrops engine/land data/csv)

set(made "${PROJECT_BINARY_DIR}/backdrops.made")
file(GLOB scenery CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Models/Scenery/*.json")
notice_lost(scenery)
add_custom_command(
  OUTPUT "${made}"
  COMMAND backdrops "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources" "${maker}/places.csv"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS backdrops worldmap "${PROJECT_BINARY_DIR}/worldmap.made" "${maker}/places.csv" ${scenery}
  COMMENT "Painting the story's backgrounds" VERBATIM)
add_custom_target(painted_backdrops DEPENDS "${made}")
makes_resources(painted_backdrops "${made}")
