#pragma once
// For tests that play against one of the sample world's servers.
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <stdexcept>

namespace sample {

// The program, with our end of its input and output.
struct ServerProcess {
  explicit ServerProcess(const char* program, int wantedPort = 0) {
    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) || pipe2(output, O_CLOEXEC)) throw std::runtime_error("pipe");
    std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / program;
    std::string argument = std::to_string(wantedPort);
    if ((process = fork()) == 0) {
      dup2(input[0], 0);
      dup2(output[1], 1);
      execl(path.c_str(), path.c_str(), argument.c_str(), nullptr);
      _exit(1);
    }
    close(input[0]);
    close(output[1]);
    hold = input[1];
    char line[200] = {};
    if (read(output[0], line, sizeof line - 1) > 0) port = std::atoi(std::strrchr(line, ':') + 1);
    close(output[0]);
  }
  int End() {
    close(hold);
    int status = -1;
    waitpid(process, &status, 0);
    return status;
  }
  pid_t process;
  int hold, port = 0;
};

}  // namespace sample
