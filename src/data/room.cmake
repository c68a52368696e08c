# The classes of the data tables come from the sheets. An edited value runs the generator, which then changes nothing.
set(TABLES "${PROJECT_BINARY_DIR}/generated/data/tables")
file(GLOB sheets CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/CSV/*.csv")
file(GLOB texts CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Localization/*.csv")

add_executable(tablegen "${PROJECT_SOURCE_DIR}/generators/tablegen/main.cpp" "${PROJECT_SOURCE_DIR}/generators/text_sources.cpp")
target_link_libraries(tablegen PRIVATE data_csv)
target_precompile_headers(tablegen REUSE_FROM common)

set(generated "${TABLES}/load_list.cpp")
foreach(sheet IN LISTS sheets ITEMS Localization)
  get_filename_component(name "${sheet}" NAME_WE)
  list(APPEND generated "${TABLES}/${name}.h" "${TABLES}/${name}.cpp")
endforeach()
foreach(sheet IN LISTS texts)
  get_filename_component(name "${sheet}" NAME_WE)
  list(APPEND generated "${TABLES}/texts_${name}.h")
endforeach()
add_custom_command(
  OUTPUT ${generated}
  COMMAND tablegen "${PROJECT_SOURCE_DIR}/resources" "${TABLES}"
  DEPENDS tablegen ${sheets} ${texts}
  COMMENT "Making the classes of the data tables" VERBATIM)
add_custom_target(readable_sheets DEPENDS "${TABLES}/load_list.cpp")
target_sources(data PRIVATE ${generated})
list(FILTER generated INCLUDE REGEX "[.]cpp$")
compile_in_batches(data 30 ${generated})
target_include_directories(data PUBLIC "${PROJECT_BINARY_DIR}/generated")

# Their binary forms lie beside the programs, in resources/.
set(generators "${PROJECT_SOURCE_DIR}/generators")
add_executable(datapack "${generators}/datapack/main.cpp" "${generators}/datapack/report.cpp" "${generators}/datapack/sheets.cpp"
  "${generators}/datapack/texts.cpp" "${generators}/text_sources.cpp")
pkg_check_modules(OPENCC REQUIRED IMPORTED_TARGET opencc)
target_link_libraries(datapack PRIVATE data PkgConfig::OPENCC)
target_precompile_headers(datapack REUSE_FROM common)
# Sheets name other resources. These two lists change when one comes or goes, and the sheets are then checked again.
file(GLOB_RECURSE resource_files CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/*")
file(CONFIGURE OUTPUT "${PROJECT_BINARY_DIR}/generated/resource_files.txt" CONTENT "${resource_files}" @ONLY)
set(made_files "${PROJECT_BINARY_DIR}/generated/made_files.txt")
add_custom_command(
  OUTPUT "${made_files}"
  COMMAND ${CMAKE_COMMAND} -D "FOLDER=${PROJECT_BINARY_DIR}/resources" -D "LIST=${made_files}" -P "${PROJECT_SOURCE_DIR}/cmake/list_made.cmake"
  DEPENDS "${PROJECT_SOURCE_DIR}/cmake/list_made.cmake" "$<TARGET_PROPERTY:packed_data,MADE>"
  COMMENT "Listing the made resources" VERBATIM)
file(GLOB dialogues CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/resources/Dialog/*.csv")
add_custom_command(
  OUTPUT "${PROJECT_BINARY_DIR}/resources/packed"
  COMMAND datapack "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_SOURCE_DIR}/src" "${PROJECT_BINARY_DIR}/resources"
  COMMAND ${CMAKE_COMMAND} -E touch "${PROJECT_BINARY_DIR}/resources/packed"
  DEPENDS datapack ${sheets} ${texts} ${dialogues} "${PROJECT_BINARY_DIR}/generated/resource_files.txt"
          "${made_files}"
  COMMENT "Packing the data tables" VERBATIM)
add_custom_target(packed_data ALL DEPENDS "${PROJECT_BINARY_DIR}/resources/packed")

# What sheets name must be there, so whoever makes resources adds himself: the target, and the file that it touches.
# He waits until the sheets have been read once: a damaged one is then told once.
function(makes_resources target made)
  add_dependencies(${target} readable_sheets)
  add_dependencies(packed_data ${target})
  set_property(TARGET packed_data APPEND PROPERTY MADE "${made}")
endfunction()
makes_resources(sounds "${PROJECT_BINARY_DIR}/sounds.made")

# Edited code may call a text with too few values. The check is a step of its own, so that nothing is packed anew.
file(GLOB_RECURSE callers CONFIGURE_DEPENDS "${PROJECT_SOURCE_DIR}/src/*.cpp" "${PROJECT_SOURCE_DIR}/src/*.h")
add_custom_command(
  OUTPUT "${PROJECT_BINARY_DIR}/generated/callers_checked"
  COMMAND datapack "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_SOURCE_DIR}/src"
  COMMAND ${CMAKE_COMMAND} -E touch "${PROJECT_BINARY_DIR}/generated/callers_checked"
  DEPENDS datapack ${callers}
  COMMENT "Checking the calls of texts" VERBATIM)
add_custom_target(checked_callers ALL DEPENDS "${PROJECT_BINARY_DIR}/generated/callers_checked")
