// As long as it lives nothing can be written, by this program alone.
#pragma once
#include <sys/resource.h>

#include <csignal>

class FullDevice {
 public:
  FullDevice() {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit nothing{0, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &nothing);
  }
  ~FullDevice() { setrlimit(RLIMIT_FSIZE, &before_); }
  FullDevice(const FullDevice&) = delete;

 private:
  rlimit before_;
};
