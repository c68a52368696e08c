# Gives a target the records of some schema files. A type stands above its first use, so the order of files counts.
# The files after USING are those of another target, whose types these may hold.
function(wire_records target)
  cmake_parse_arguments(ARG "" "" "USING" ${ARGN})
  set(protogen "${PROJECT_SOURCE_DIR}/generators/protogen/protogen.py")
  set(folder "${PROJECT_BINARY_DIR}/generated/${target}")
  set(written)
  foreach(schema IN LISTS ARG_UNPARSED_ARGUMENTS)
    get_filename_component(name "${schema}" NAME)
    list(APPEND written "${folder}/proto/${name}.h" "${folder}/proto/${name}.cpp")
  endforeach()
  if(target STREQUAL proto)
    list(APPEND written "${folder}/proto/records.h" "${folder}/proto/calls.cpp")
  endif()
  add_custom_command(
    OUTPUT ${written}
    COMMAND Python3::Interpreter "${protogen}" "${folder}/proto" ${ARG_USING} -- ${ARG_UNPARSED_ARGUMENTS}
    DEPENDS "${protogen}" ${ARG_USING} ${ARG_UNPARSED_ARGUMENTS}
    COMMENT "Making the wire records of ${target}" VERBATIM)
  target_sources(${target} PRIVATE ${written})
  list(FILTER written INCLUDE REGEX "[.]cpp$")
  compile_in_batches(${target} 8 ${written})
  target_include_directories(${target} PUBLIC "${folder}")
endfunction()

set(schemas shared heroes shops quests battles arena guild guild_team guild_arena player leaderboards tutorial)
list(TRANSFORM schemas REPLACE "(.+)" "${PROJECT_SOURCE_DIR}/src/proto/\\1.sproto")
wire_records(proto ${schemas})
set_property(GLOBAL PROPERTY WIRE_SCHEMAS ${schemas})
