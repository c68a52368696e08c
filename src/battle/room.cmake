# A recording names the simulation that made it, by a digest of the files that decide a battle.
set(digest "${PROJECT_BINARY_DIR}/generated/simulation_digest.cpp")
set(folders battle core state/heroes)
set(simulation)
foreach(folder IN LISTS folders)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp" "${PROJECT_SOURCE_DIR}/src/${folder}/*.h")
  list(APPEND simulation ${files})
endforeach()
notice_lost(simulation)
add_custom_command(
  OUTPUT "${digest}"
  COMMAND ${CMAKE_COMMAND} "-DFOLDERS=${folders}" "-DOUTPUT=${digest}" -P "${PROJECT_SOURCE_DIR}/cmake/simulation_digest.cmake"
  WORKING_DIRECTORY "${PROJECT_SOURCE_DIR}/src"
  DEPENDS ${simulation} "${PROJECT_SOURCE_DIR}/cmake/simulation_digest.cmake"
  COMMENT "Marking the simulation" VERBATIM)
target_sources(battle PRIVATE "${digest}")
