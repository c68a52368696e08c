# Packs patches for the gateway.
add_executable(pack_bundle "${PROJECT_SOURCE_DIR}/generators/pack_bundle/main.cpp")
target_link_libraries(pack_bundle PRIVATE core)
target_precompile_headers(pack_bundle REUSE_FROM common)
