// Makes files from other files, in parallel. A file is only made again if its sources have changed.
#pragma once
#include "engine/files.h"
#include "engine/hash.h"

struct Job {
  files::Path output;
  std::string inputs;                                   // everything that the content depends on, or hashes of it
  std::function<void(const files::Path& output)> make;  // writes the file or folder
};

class Jobs {
 public:
  explicit Jobs(const files::Path& folder);  // for all files made, and a list of what they were made from
  ~Jobs();

  void run(const std::vector<Job>& jobs);  // runs all jobs, and throws afterwards if any failed
  void removeStale();                      // deletes files from earlier runs that no job makes now

 private:
  void saveList() const;

  const files::Path folder_, listFile_;
  std::map<files::Path, std::string> made_;  // by path in the folder, which may be moved or copied
  std::set<files::Path> wanted_;
};

// Runs a program and waits until it ends. Throws if it fails. Its output may go to a file.
void runProgram(const std::vector<std::string>& command, const files::Path& output = {});
