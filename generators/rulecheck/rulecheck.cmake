# The rules on values, levels, quests and maps. Their program links the simulation, whose limits and readers it uses,
# so it is a step of its own: the tables are packed without waiting for it.
file(GLOB sources CONFIGURE_DEPENDS "${CMAKE_CURRENT_LIST_DIR}/*.cpp")
add_executable(rulecheck ${sources} "${PROJECT_SOURCE_DIR}/generators/datapack/report.cpp"
  "${PROJECT_SOURCE_DIR}/src/engine/land/land.cpp")
target_include_directories(rulecheck PRIVATE "${PROJECT_BINARY_DIR}/include/engine_land")
link_rooms(rulecheck battle)

file(GLOB settings CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/-*.json"
  "${PROJECT_SOURCE_DIR}/resources/Lands/*.json" "${PROJECT_SOURCE_DIR}/resources/SkillConfigFiles/*.json")
notice_lost(settings)
set(checked "${PROJECT_BINARY_DIR}/generated/rules_checked")
add_custom_command(
  OUTPUT "${checked}"
  COMMAND rulecheck "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${checked}"
  DEPENDS rulecheck "${PROJECT_BINARY_DIR}/resources/packed" "${PROJECT_BINARY_DIR}/maps.made" ${settings}
  COMMENT "Checking the rules of the data" VERBATIM)
add_custom_target(checked_rules ALL DEPENDS "${checked}")
add_dependencies(checked_rules packed_data maps)
