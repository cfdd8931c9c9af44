#pragma once
// Code that comes as data: a shared object in memory. It runs only when its maker signed it.
//
// Loaded code stays in the process for good, since the game may hold on to its classes.
#include <memory>
#include <string>
#include <string_view>

namespace host {

class CodeModule {
 public:
  // The signature is over the label, which tells what the maker signed the code for, and the image. Throws
  // std::runtime_error, which names the module, for a wrong one (Ed25519; both it and the public key as their raw bytes) and
  // for what can't be loaded. Its constructors have run on return.
  static std::unique_ptr<CodeModule> Load(const std::string& name, std::string_view label, std::string_view image,
                                          std::string_view signature, std::string_view publicKey);

  // None where it has no such function; it must be declared extern "C".
  template <class Function>
  Function* Find(const char* function) const {
    return reinterpret_cast<Function*>(Symbol(function));
  }

 private:
  void* Symbol(const char* name) const;
  void* handle_ = nullptr;
};

// Ed25519 over the whole message.
bool VerifySignature(std::string_view message, std::string_view signature, std::string_view publicKey);

}  // namespace host
