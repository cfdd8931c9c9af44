#pragma once
// Code that comes as data runs only with its signature beside it, a text of five lines that tools/sign writes: what the code
// is, the version of the application that it is for, the number of its release, the public key, and the signature of those
// four lines and the code. What has run is remembered, so that nobody can bring back code whose holes are known.
#include <memory>
#include <string>

namespace host {
class CodeModule;
}

namespace SlgGame {

// Throws std::runtime_error, which names the code and what is wrong with it. `packaged` is the signature of what the
// application came with, if that is another one: nothing older runs, either.
std::unique_ptr<host::CodeModule> LoadSignedCode(const std::string& name, const std::string& code, const std::string& signature,
                                                 const std::string& packaged = {});

}  // namespace SlgGame
