# Portraits and icons of everybody are painted from the figures, into the folder of the generated resources.
set(maker "${CMAKE_CURRENT_LIST_DIR}")
add_executable(portraits "${maker}/main.cpp" "${maker}/studio.cpp" "${maker}/picture.cpp")
link_rooms(portraits engine/draw data/csv)
find_package(PNG REQUIRED)
target_link_libraries(portraits PRIVATE PNG::PNG)

set(made "${PROJECT_BINARY_DIR}/portraits.made")
file(GLOB_RECURSE figures CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Models/*.json")
list(FILTER figures EXCLUDE REGEX "/Scenery/")
notice_lost(figures)
foreach(sheet Heroes DialogActor TutorialText Characters BossType Towers)
  list(APPEND figures "${PROJECT_SOURCE_DIR}/resources/CSV/${sheet}.csv")
endforeach()
add_custom_command(
  OUTPUT "${made}"
  COMMAND portraits "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS portraits ${figures}
  COMMENT "Painting the portraits" VERBATIM)
add_custom_target(painted_portraits DEPENDS "${made}")
add_dependencies(ui painted_portraits)
makes_resources(painted_portraits "${made}")
