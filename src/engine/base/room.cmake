set_source_files_properties(src/engine/base/resources.cpp PROPERTIES
  COMPILE_DEFINITIONS RESOURCES="${PROJECT_SOURCE_DIR}/resources")
