set_source_files_properties(src/engine/base/resources.cpp PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON
  COMPILE_DEFINITIONS RESOURCES="${PROJECT_SOURCE_DIR}/resources")
