# The battle maps follow from the sheets and from the plans beside this file. Whoever reads them waits for them.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
file(GLOB plans CONFIGURE_DEPENDS "${CMAKE_CURRENT_LIST_DIR}/*.py" "${CMAKE_CURRENT_LIST_DIR}/*.csv")
set(made "${PROJECT_BINARY_DIR}/maps.made")
add_custom_command(
  OUTPUT "${made}"
  COMMAND Python3::Interpreter -B "${CMAKE_CURRENT_LIST_DIR}/balance.py" --maps "${PROJECT_BINARY_DIR}/resources/Map"
  COMMAND ${CMAKE_COMMAND} -E touch "${made}"
  DEPENDS ${plans} "${PROJECT_SOURCE_DIR}/resources/CSV/MapLevel.csv"
  COMMENT "Making the battle maps")
add_custom_target(maps DEPENDS "${made}")
foreach(reader IN ITEMS battle_core packed_data)
  if(TARGET ${reader})
    add_dependencies(${reader} maps)
  endif()
endforeach()

# Fails when a sheet that follows from the curves was edited by hand.
add_test(NAME balance COMMAND Python3::Interpreter -B "${CMAKE_CURRENT_LIST_DIR}/balance.py" --check)
