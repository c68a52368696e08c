# Classes of the test's own sheets: one column of every type.
set(made "${PROJECT_BINARY_DIR}/generated/test_tables")
file(GLOB sheets CONFIGURE_DEPENDS "${CMAKE_CURRENT_LIST_DIR}/fixtures/tables/CSV/*.csv")
add_custom_command(
  OUTPUT "${made}/Everything.cpp" "${made}/Everything.h" "${made}/Steps.cpp" "${made}/Steps.h"
  COMMAND tablegen "${CMAKE_CURRENT_LIST_DIR}/fixtures/tables" "${made}"
  DEPENDS tablegen ${sheets} VERBATIM)
target_sources(test_data PRIVATE "${made}/Everything.cpp" "${made}/Steps.cpp")
target_compile_definitions(test_data PRIVATE DATAPACK="$<TARGET_FILE:datapack>" RESOURCES="${PROJECT_SOURCE_DIR}/resources")
add_dependencies(test_data datapack)
