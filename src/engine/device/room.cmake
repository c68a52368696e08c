# The headers of X define words such as None, which the other files use.
set_source_files_properties("${PROJECT_SOURCE_DIR}/src/engine/device/screen_saver.cpp"
  PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
