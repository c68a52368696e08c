// A disk that is nearly full, while this lives: the test program can make no file longer than so many bytes.
#pragma once
#include <signal.h>
#include <sys/resource.h>

struct SmallDisk {
  explicit SmallDisk(rlim_t bytes) {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small{bytes, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
  }
  ~SmallDisk() {
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
  }
  SmallDisk(const SmallDisk&) = delete;

  rlimit before{};
  void (*const handler)(int) = signal(SIGXFSZ, SIG_IGN);  // a write that is too long fails, and doesn't end the program
};
