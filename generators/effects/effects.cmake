# The templates of effects and projectiles are made from the tables here, into the folder of the generated resources.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(maker "${CMAKE_CURRENT_LIST_DIR}")
set(made "${PROJECT_BINARY_DIR}/effects.made")
file(GLOB reaches CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/SkillConfigFiles/*.json")
notice_lost(reaches)
add_custom_command(
  OUTPUT "${made}"
  COMMAND Python3::Interpreter -B "${maker}/effects.py" "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS "${maker}/effects.py" "${maker}/effects.txt" "${maker}/families.txt" "${maker}/props.txt" ${reaches}
          "${PROJECT_SOURCE_DIR}/resources/-BattleConfig.json" "${PROJECT_SOURCE_DIR}/resources/CSV/Effects.csv"
  COMMENT "Making the effects" VERBATIM)
add_custom_target(effects DEPENDS "${made}")
makes_resources(effects "${made}")
