/*
 * Compares patching with the command bspatch, and unpacking a zip with bare zlib, on content
 * generated from fixed seeds. Inputs are made in the temporary folder before the timed parts
 * begin. The commands bsdiff and bspatch must be on the path, or the patch case throws.
 */
#include <spawn.h>
#include <sys/wait.h>
#include <zip.h>
#include <zlib.h>

#include <random>

#include "benchmarks/Bench.h"
#include "host/base/Files.h"
#include "resources/update/BsPatch.h"
#include "resources/update/Unzip.h"

extern char** environ;

namespace {

// Like the content of a bundle, but for pictures, which are packed already: the numbers of meshes, and texts.
std::string Content(size_t size, unsigned seed) {
  std::string bytes;
  std::minstd_rand next(seed + 1);
  while (bytes.size() < size) {
    for (int i = 0; i < 10'000; ++i) {
      // Just 256 different values, from 0 to 3.98, so that the bytes repeat and can be packed.
      float height = float(next() % 256) / 64;
      bytes.append(reinterpret_cast<const char*>(&height), sizeof height);
    }
    for (int i = 0; i < 1000; ++i)
      bytes += "{ \"template\": \"House.prefab\", \"position\": [" + std::to_string(next() % 1000) + ", 0, 5] },\n";
  }
  return bytes;
}

// Throws if the command can't be started or ends with a status other than 0.
void Run(std::vector<const char*> words) {
  words.push_back(nullptr);
  pid_t process;
  int status = 0;
  if (posix_spawnp(&process, words[0], nullptr, nullptr, const_cast<char**>(words.data()), environ) ||
      waitpid(process, &status, 0) < 0 || status)
    throw std::runtime_error(std::string(words[0]) + " failed");
}

}  // namespace

RATIO("apply a patch to a file of 8 MB / the command bspatch", 1.0) {
  std::string folder = std::filesystem::temp_directory_path(), old = folder + "/bench.old", now = folder + "/bench.now",
              patch = folder + "/bench.patch";
  std::string content = Content(8 << 20, 1);
  host::WriteFile(old, content);
  for (size_t i = 0; i < content.size(); i += 5000) content[i] ^= 3;
  // Besides the scattered flips, the front goes and a tail from another seed comes, so the patch
  // needs shifted copies and new data.
  host::WriteFile(now, content.substr(100'000) + Content(500'000, 2));
  Run({"bsdiff", old.c_str(), now.c_str(), patch.c_str()});
  // Files are read and written here too, since the command does the same.
  bench.Ours([&] { host::WriteFile(now, SlgGame::BsPatch(host::ReadFile(old), host::ReadFile(patch))); });
  bench.Theirs([&] { Run({"bspatch", old.c_str(), now.c_str(), patch.c_str()}); });
}

RATIO("unpack an archive of 16 bundles of 512 KB / zlib", 0.5) {
  std::string path = std::filesystem::temp_directory_path() / "bench.zip", content = Content(512 << 10, 1),
              packed(compressBound(content.size()), 0);
  constexpr int count = 16;
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  // The archive reads `content` only on zip_close, so it must not change or go before that.
  for (int i = 0; i < count; ++i)
    zip_file_add(archive, std::to_string(i).c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
  zip_close(archive);
  std::string bytes = host::ReadFile(path);
  uLongf size = packed.size();
  compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(content.data()), content.size());
  bench.Ours([&] { SlgGame::Unzip(bytes, [](std::string_view, std::string_view file) { bench::Keep(file); }); });
  bench.Theirs([&] {
    std::string out(content.size(), 0);
    for (int i = 0; i < count; ++i) {
      // uncompress overwrites it with the unpacked length, so it is set anew each time.
      uLongf room = out.size();
      uncompress(reinterpret_cast<Bytef*>(out.data()), &room, reinterpret_cast<const Bytef*>(packed.data()), size);
      bench::Keep(out);
    }
  });
}
