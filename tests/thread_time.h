// The clock of measurements: other programs on the machine hardly change it.
#pragma once
#include <ctime>

// Processor time that the calling thread has used.
inline double ThreadMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
