# A step that reads a whole folder has to run again when a file there is gone, too, or what was made from it stays and hides
# that it is missing. `files` is the name of a list of files: it gets one more, which holds their names.
function(notice_lost files)
  set(names "${PROJECT_BINARY_DIR}/generated/${files}.txt")
  file(CONFIGURE OUTPUT "${names}" CONTENT "${${files}}\n" @ONLY)
  set(${files} ${${files}} "${names}" PARENT_SCOPE)
endfunction()
