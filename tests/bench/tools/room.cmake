# Draw calls are left out in the same way as in the renderer's own benchmark.
target_sources(bench_tools PRIVATE "${PROJECT_SOURCE_DIR}/tests/bench/engine/draw/bare_frame.cpp")
target_compile_definitions(bench_tools PRIVATE CHECKOUT="${PROJECT_SOURCE_DIR}")
add_dependencies(bench_tools packed_data)
