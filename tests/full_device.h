// While an instance exists, this process can't write to any file, as on a full device.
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
