#include "jobs.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "engine/format.h"

Jobs::Jobs(const files::Path& folder) : folder_(folder), listFile_(folder / "made.txt") {
  if (!std::filesystem::exists(listFile_)) return;
  const std::string lines = files::read(listFile_);
  for (const auto& line : split(lines, '\n')) {
    const size_t blank = line.find(' ');
    const files::Path path = blank == line.npos ? "" : line.substr(blank + 1);
    if (path.is_relative() && !path.empty()) made_[path] = line.substr(0, blank);  // absolute paths belong to another folder
  }
}

Jobs::~Jobs() { saveList(); }

void Jobs::saveList() const {
  std::string lines;
  for (const auto& [path, from] : made_) lines += from + " " + path.string() + "\n";
  files::write(listFile_, lines);
}

void Jobs::run(const std::vector<Job>& jobs) {
  const auto place = [this](const Job& job) { return job.output.lexically_relative(folder_); };
  std::vector<std::pair<const Job*, std::string>> due;
  for (const Job& job : jobs) {
    wanted_.insert(place(job));
    const std::string from = Hash::of(job.inputs).text();
    if (made_[place(job)] != from || !std::filesystem::exists(job.output)) due.emplace_back(&job, from);
  }
  for (const auto& [job, from] : due) made_[place(*job)] = "";
  saveList();  // after an interruption, unfinished files are made again
  std::atomic<size_t> next = 0;
  std::mutex mutex;
  std::string failures;
  const auto work = [&] {
    for (size_t i; (i = next++) < due.size();) {
      const auto& [job, from] = due[i];
      std::string failure;
      try {
        std::filesystem::create_directories(job->output.parent_path());
        job->make(job->output);
      } catch (const std::exception& error) {
        failure = job->output.string() + ": " + error.what() + "\n";
      }
      const std::lock_guard lock(mutex);
      made_[place(*job)] = failure.empty() ? from : "";
      failures += failure;
    }
  };
  {
    std::vector<std::jthread> workers(std::min<size_t>(due.size(), std::thread::hardware_concurrency()));
    for (auto& worker : workers) worker = std::jthread(work);
  }
  if (!failures.empty()) throw std::runtime_error(failures);
}

void Jobs::removeStale() {
  std::erase_if(made_, [this](const auto& made) {
    if (wanted_.contains(made.first)) return false;
    std::filesystem::remove_all(folder_ / made.first);
    return true;
  });
}

void runProgram(const std::vector<std::string>& command, const files::Path& output) {
  std::vector<char*> arguments;
  for (const auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  if (!output.empty()) posix_spawn_file_actions_addopen(&actions, 1, output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
  pid_t process = 0;
  const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  if (error) throw std::runtime_error(command[0] + " can't be run");
  int status = 0;
  waitpid(process, &status, 0);
  if (status) throw std::runtime_error(command[0] + " failed");
}
