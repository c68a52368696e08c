# Developer panels: the library brings its own drawing and input for SDL2 and OpenGL.
target_include_directories(${ROOM} PUBLIC /usr/include/imgui)
target_link_libraries(${ROOM} PUBLIC imgui stb)
find_package(PNG REQUIRED)
target_link_libraries(${ROOM} PRIVATE PNG::PNG fribidi)
