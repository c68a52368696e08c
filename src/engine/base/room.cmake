# Programs look for what was made by hand in "authored" beside them. In a build folder that is the repository's own
# resources/, so a changed template shows without a build.
file(CREATE_LINK "${PROJECT_SOURCE_DIR}/resources" "${PROJECT_BINARY_DIR}/authored" SYMBOLIC)
