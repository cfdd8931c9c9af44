/*
 * Opens decoders through libvideo.so, which the first call loads from the folder of the module
 * that holds this code; later calls reuse the function found then.
 */
#include "host/video/VideoDecoder.h"

#include <dlfcn.h>

#include <mutex>

namespace host {
namespace {

VideoDecoder::Opener Load(std::string& error) {
  static std::mutex lock;
  static VideoDecoder::Opener opener = nullptr;
  std::lock_guard guard(lock);
  if (opener) return opener;
  Dl_info own{};
  dladdr(reinterpret_cast<void*>(&Load), &own);
  std::string path = own.dli_fname ? own.dli_fname : "";
  // "/app/libhost.so" gives "/app/libvideo.so". Without a slash, npos + 1 is 0, which leaves the
  // bare name to the loader's search.
  path = path.substr(0, path.rfind('/') + 1) + "libvideo.so";
  void* library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (library) opener = reinterpret_cast<VideoDecoder::Opener>(dlsym(library, "OpenVideo"));
  if (!opener) error = dlerror();
  return opener;
}

}  // namespace

std::unique_ptr<VideoDecoder> VideoDecoder::Open(const std::string& path, const std::atomic<bool>& ending, std::string& error) {
  Opener open = Load(error);
  return std::unique_ptr<VideoDecoder>(open ? open(path, ending, error) : nullptr);
}

}  // namespace host
