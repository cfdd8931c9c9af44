/*
 * Decodes pictures and sounds in the background and keeps their memory and their files on disk
 * within bounds. ReadPicture and ReadSound both go through Read, which runs the matching Take
 * function; that one measures the result against what TheMemory has left and ties a loan to it, so
 * the room comes back when the content goes. UseFiles works apart from this: it dates files, adds
 * up their sizes and now and then has RemoveOldest clear the folders.
 */
#include "net/http/WebMedia.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <vector>

#include "host/base/Strings.h"
#include "host/draw/Picture.h"
#include "host/sound/Wave.h"
#include "host/web/WebRequest.h"
#include "resources/InBackground.h"
#include "util/Loans.h"

namespace SlgGame {
namespace {

namespace fs = std::filesystem;
using Request = std::shared_ptr<host::WebRequest>;
using Velkin::Resources::InBackgroundForeign;

constexpr size_t kMostMemory = 320 << 20, kMostForPictures = 256 << 20;
constexpr uintmax_t kMostOnDisk = 256 << 20, kPause = 16 << 20;  // looking through the folders takes some time
constexpr uintmax_t kBlock = 4096;                               // what the smallest file takes, and each folder around it

struct Memory {
  Utils::Loans pictures, sounds;
  size_t Left() const { return Left(kMostMemory, pictures.Taken() + sounds.Taken()); }
  size_t LeftForPictures() const { return std::min(Left(), Left(kMostForPictures, pictures.Taken())); }
  // Cut to `most` before subtracting, because the unsigned difference would otherwise wrap round
  // to a huge number when more is taken.
  static size_t Left(size_t most, size_t taken) { return most - std::min(taken, most); }
};
Memory& TheMemory() {
  static Memory memory;
  return memory;
}

void TakePicture(host::WebRequest& request, std::string& error) {
  // The bound in pixels: with nothing lent yet and four bytes a pixel, 256 MB / 8 / 4 gives
  // 8388608.
  const size_t most = TheMemory().LeftForPictures() / 8 / sizeof(host::Color32);
  auto picture = host::Picture::Decode(host::BytesOf(request.Text()), &error, int64_t(std::max<size_t>(most, 1)));
  if (!picture) return;
  picture->loan = TheMemory().pictures.Take(picture->pixels.size() * sizeof(host::Color32));
  request.content = std::move(*picture);
}

void TakeSound(host::WebRequest& request, std::string& error) {
  const std::string& file = request.Text();
  if (!host::Wave::IsMp3(file)) throw std::runtime_error("it is no MP3 file");
  auto wave = std::make_shared<const host::Wave>(file, true);
  const size_t bytes = wave->Decoded().size_bytes() + (wave->Streams() ? file.size() : 0);
  // One sound may take half of what is left for both kinds together: 160 MB while nothing is lent.
  if (bytes > TheMemory().Left() / 2) throw std::runtime_error("it is too long");
  // It takes the loan along, wherever it goes.
  auto* sound = wave.get();
  // The raw pointer is fetched beforehand, since the capture empties `wave` and may be evaluated
  // first. The deleter does nothing when called; wave and loan go when it is destroyed itself.
  request.content =
      std::shared_ptr<const host::Wave>(sound, [wave = std::move(wave), loan = TheMemory().sounds.Take(bytes)](auto*) {});
}

STTask<std::string> Read(Request request, void (*take)(host::WebRequest&, std::string&)) {
  // Shared with the background work, which holds its own copies of this and of the request and so
  // does not depend on the coroutine's frame.
  auto error = std::make_shared<std::string>();
  co_await InBackgroundForeign([=] {
    try {
      if (!request->IsDone()) request->ReadNow();
      take(*request, *error);
    } catch (const std::exception& failure) {
      *error = failure.what();
    }
  });
  co_return *error;
}

// A file is charged one block for itself and one for each subfolder around it: at depth 2 that is
// 12288 bytes above its size.
void RemoveOldest(const std::set<std::string>& folders) {
  struct File {
    fs::file_time_type used;
    uintmax_t bytes;
    fs::path path;
  };
  std::vector<File> files;
  std::error_code none;
  for (const std::string& folder : folders)
    for (auto at = fs::recursive_directory_iterator(folder, none); at != fs::recursive_directory_iterator(); at.increment(none))
      if (at->is_regular_file(none))
        files.push_back({at->last_write_time(none), at->file_size(none) + kBlock * uintmax_t(at.depth() + 1), at->path()});
  // A date to come is from a clock that was ahead.
  const auto now = fs::file_time_type::clock::now();
  // Such a file counts as the oldest and goes first; by its own date it would stay at the front
  // until the clock caught up.
  std::ranges::sort(files, std::greater(),
                    [=](const File& file) { return file.used > now ? fs::file_time_type::min() : file.used; });
  uintmax_t bytes = 0;
  // Climbing from a removed file ends at the first folder that still holds something, because
  // remove refuses it, or at one of `folders`. These must be written as parent_path gives them,
  // without a slash at the end.
  for (const File& file : files) {
    bytes += file.bytes;
    if (bytes <= kMostOnDisk) continue;
    // With the folders that it leaves empty.
    for (fs::path path = file.path; !folders.contains(path) && fs::remove(path, none);) path = path.parent_path();
  }
}

}  // namespace

STTask<std::string> WebMedia::ReadPicture(Request request) { return Read(std::move(request), &TakePicture); }
STTask<std::string> WebMedia::ReadSound(Request request) { return Read(std::move(request), &TakeSound); }

void WebMedia::UseFiles(const std::string& folder, std::initializer_list<std::string> paths) {
  static std::set<std::string> folders;
  static uintmax_t used = 0;  // since we last looked
  // A folder named for the first time may be full from earlier runs, so it is looked through at
  // once.
  if (folders.insert(folder).second) used = kPause;
  std::error_code none;
  for (const std::string& path : paths) {
    fs::last_write_time(path, fs::file_time_type::clock::now(), none);
    if (const uintmax_t size = fs::file_size(path, none); !none) used += size + kBlock;
  }
  if (used < kPause) return;
  used = 0;
  // Works on a copy of the set, as the main thread may add folders meanwhile.
  InBackgroundForeign([all = folders] { RemoveOldest(all); });
}

}  // namespace SlgGame
