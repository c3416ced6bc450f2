// Files that are made from others: each only when what it is made from has changed, all in parallel.
#pragma once
#include "engine/files.h"
#include "engine/hash.h"

struct Job {
  files::Path makes;
  std::string from;                                    // all that its content depends on, or hashes of it
  std::function<void(const files::Path& makes)> make;  // writes the file or folder
};

class Jobs {
 public:
  explicit Jobs(const files::Path& folder);  // all that is made lies there, and a list of what was made from what
  ~Jobs();

  void run(const std::vector<Job>& jobs);  // throws when one failed, after the others
  void tidy();                             // removes what earlier bakes made and this one has no job for

 private:
  void remember() const;

  const files::Path folder_, memory_;
  std::map<files::Path, std::string> made_;  // by their paths in the folder, which may be moved or copied
  std::set<files::Path> wanted_;
};

// Runs a program and waits; throws with what it said when it fails. Its output may go to a file.
void runProgram(const std::vector<std::string>& command, const files::Path& output = {});
