#pragma once
// Code that comes as data, and the list of it, counts only with its signature beside it, a text of five lines that tools/sign
// writes: what the piece is, the version of the application that it is for, the number of its release, the public key, and the
// signature of those four lines and the piece. What was used is remembered, so that nobody can bring back code whose holes are
// known.
#include <memory>
#include <string>

namespace host {
class CodeModule;
}

namespace SlgGame {

// Both throw std::runtime_error, which names the piece and what is wrong with it. `packaged` is the signature of what the
// application came with, if that is another one: nothing older counts, either.
void CheckSignedText(const std::string& name, const std::string& text, const std::string& signature, const std::string& packaged);
std::unique_ptr<host::CodeModule> LoadSignedCode(const std::string& name, const std::string& code, const std::string& signature,
                                                 const std::string& packaged = {});

}  // namespace SlgGame
