# Draw calls are left out in the same way as in the renderer's own benchmark.
target_sources(bench_battlefield PRIVATE "${PROJECT_SOURCE_DIR}/tests/bench/engine/draw/bare_frame.cpp")
add_dependencies(bench_battlefield packed_data)
