/*
 * Checks an Ed25519 signature over label and image, copies the image into an anonymous memory file
 * and has the dynamic linker open that through its /proc path. The check must come first, because
 * dlopen already runs the module's constructors. Find then looks up functions through Symbol.
 */
#include "host/code/CodeModule.h"

#include <dlfcn.h>
#include <openssl/evp.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <stdexcept>

namespace host {

bool VerifySignature(std::string_view message, std::string_view signature, std::string_view publicKey) {
  auto bytes = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes(publicKey), publicKey.size()), EVP_PKEY_free);
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // OpenSSL reports failure as 0 or as a negative number, so only 1 counts. Ed25519 hashes by
  // itself and takes no digest, hence the nulls. A key of the wrong length gives a null `key` and
  // so false.
  return key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(context.get(), bytes(signature), signature.size(), bytes(message), message.size()) == 1;
}

std::unique_ptr<CodeModule> CodeModule::Load(const std::string& name, std::string_view label, std::string_view image,
                                             std::string_view signature, std::string_view publicKey) {
  if (!VerifySignature(std::string(label).append(image), signature, publicKey))
    throw std::runtime_error(name + " is not as the game's maker signed it");
  auto fail = [&](const char* why) { return std::runtime_error(name + " can't be loaded: " + why); };
  // The descriptor stays open: a later module would get the same path, and with it this module's code.
  int file = memfd_create(name.c_str(), MFD_CLOEXEC);
  if (file < 0) throw fail(std::strerror(errno));
  for (size_t at = 0; at < image.size();) {
    // One write may take fewer bytes than offered; the loop goes on from where it stopped.
    ssize_t written = write(file, image.data() + at, image.size() - at);
    if (written <= 0) {
      // The message is made before close, which may change errno.
      std::runtime_error error = fail(std::strerror(errno));
      close(file);
      throw error;
    }
    at += size_t(written);
  }
  auto module = std::make_unique<CodeModule>();
  // A path that other processes can follow, too: debuggers and the sanitizers read its symbols there.
  const std::string path = "/proc/" + std::to_string(getpid()) + "/fd/" + std::to_string(file);
  // RTLD_NOW makes an unresolved symbol fail here instead of at a later call; RTLD_LOCAL keeps the
  // module's symbols out of the lookup for libraries loaded afterwards.
  module->handle_ = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!module->handle_) {
    std::runtime_error error = fail(dlerror());
    close(file);
    throw error;
  }
  return module;
}

void* CodeModule::Symbol(const char* name) const { return dlsym(handle_, name); }

}  // namespace host
