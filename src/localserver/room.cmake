get_property(wire_schemas GLOBAL PROPERTY WIRE_SCHEMAS)
wire_records(localserver "${CMAKE_CURRENT_LIST_DIR}/world/world.sproto" USING ${wire_schemas})
find_package(Threads REQUIRED)
target_link_libraries(localserver PUBLIC Threads::Threads)
