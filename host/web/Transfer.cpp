/*
 * Collects the answer to one request on the worker's side and decides how it ended. Header lines
 * come first, because the status and length in them decide whether a piece of the body has room
 * and whether it goes to memory or to the file. End then closes the file and settles the result.
 * Cancel may come from another thread in between, so the file is opened, written and closed under
 * `lock_`. One counter adds up the bodies that all transfers hold in memory.
 */
#include "host/web/Transfer.h"

#include <strings.h>

#include <cerrno>
#include <charconv>
#include <cstring>
#include <filesystem>

#include "host/base/Text.h"

namespace host {

// The sizes go first: strncasecmp looks at no more than `a.size()` characters and would take
// "Content" for "Content-Type".
bool SameHeader(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

// The view points into `headers` and lasts no longer than they do. A missing header looks like an
// empty one.
std::string_view FindHeader(const WebRequest::Headers& headers, std::string_view name) {
  for (auto& [key, value] : headers)
    if (SameHeader(key, name)) return value;
  return {};
}

// Each answer may be long, but all that wait to be used must not fill the memory. A short one has always room.
static std::atomic<uint64_t> allInMemory{0};
// 64 MB for one answer, 256 MB for all, and 1 MB for a short one.
constexpr uint64_t kLongestBody = 64 << 20, kMostInMemory = 4 * kLongestBody, kShort = 1 << 20;

// The bytes count until the transfer goes, even if its body has been moved to the request before.
WebTransfer::~WebTransfer() { allInMemory -= inMemory_; }

// The lock waits for a write in progress. After that Take and End find `cancelled_` set and leave
// the file alone. What was written stays on the disk.
bool WebTransfer::Cancel() {
  std::lock_guard guard(lock_);
  cancelled_ = true;
  CloseFile();
  return !ended_;
}

void WebTransfer::TakeHeader(std::string_view line) {
  if (line.starts_with("HTTP/")) {  // a new answer, after a redirect too
    replyHeaders.clear();
    total = 0;
    // In "HTTP/1.1 206 Partial Content" the space is at 8, and the number is read from 9 up to the
    // next space. Without a space the range is empty and the status stays 0.
    size_t space = std::min(line.find(' '), line.size() - 1);
    status = 0;
    std::from_chars(line.data() + space + 1, line.data() + line.size(), status);
    error = Trim(line);
    return;
  }
  size_t colon = line.find(':');
  if (colon == std::string_view::npos) return;
  replyHeaders.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
  if (SameHeader(replyHeaders.back().first, "Content-Length")) {
    // A text that is no number, or too large a one, leaves 0, which means unknown.
    uint64_t length = 0;
    const std::string& text = replyHeaders.back().second;
    std::from_chars(text.data(), text.data() + text.size(), length);
    total = length;
  }
}

void WebTransfer::FindStart() {
  if (path.empty()) return;
  std::error_code none;
  uintmax_t size = std::filesystem::file_size(path, none);
  // A file that isn't there leaves `first` as it was, and the whole body is asked for.
  if (!none) first = size;
}

bool WebTransfer::OpenFile() {
  // A 200 brings the whole body although a part was asked for, so the file is started over.
  bool append = first > 0 && status == 206;
  if (append) {
    // The dash belongs to the comparison: without it "bytes 3" would also fit "bytes 30-39/40".
    std::string expected = "bytes " + std::to_string(first) + "-";
    if (!FindHeader(replyHeaders, "Content-Range").starts_with(expected)) {
      error = "The server sent another part than asked for";
      return false;
    }
  }
  std::error_code none;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), none);
  file_ = std::fopen(path.c_str(), append ? "ab" : "wb");
  if (!file_) error = "Cannot write " + path + ": " + std::strerror(errno);
  return file_ != nullptr;
}

// A second call does nothing. fclose writes out what is still buffered, so a full disk may show
// only here.
bool WebTransfer::CloseFile() {
  std::FILE* file = std::exchange(file_, nullptr);
  return !file || std::fclose(file) == 0;
}

bool WebTransfer::HasRoom(size_t size) {
  uint64_t most = IsForFile() ? longestFile : kLongestBody;
  // With a limit of 9 and 4 bytes in the file, 5 more may come. The min keeps a file beyond the
  // limit from wrapping the number around.
  if (IsForFile() && status == 206) most -= std::min(first, most);  // what the file has already
  // The announced length counts from the first piece on, so an answer that is too long is refused
  // before any of it is kept.
  const uint64_t length = std::max<uint64_t>(total, downloaded + size);
  const bool isTooLong = length > most;
  unkept_ = isTooLong || (!IsForFile() && length > kShort && allInMemory + size > kMostInMemory);
  if (unkept_) error = isTooLong ? "The answer is too long" : "Too many answers are in memory";
  return !unkept_;
}

bool WebTransfer::Take(const char* data, size_t size) {
  if (!IsForFile()) {
    body.append(data, size);
    inMemory_ += size;
    allInMemory += size;
  } else {
    std::lock_guard guard(lock_);
    if (cancelled_) return false;
    // Opened only now that a good status is known: an error must not empty the file that is there.
    unkept_ = !file_ && !OpenFile();
    if (!unkept_ && std::fwrite(data, 1, size, file_) != size) {
      error = "Cannot write " + path + ": " + std::strerror(errno);
      unkept_ = true;
    }
    if (unkept_) return false;
  }
  downloaded += size;
  return true;
}

void WebTransfer::End(WebResult failure, std::string_view reason) {
  bool good = failure == WebResult::Success && status < 400;
  {
    std::lock_guard guard(lock_);
    if (cancelled_) return;
    // An empty answer makes an empty file.
    if (good && !path.empty() && !file_ && !head) unkept_ = !OpenFile();
    if (!CloseFile() && !unkept_) {
      error = "Cannot write " + path + ": " + std::strerror(errno);
      unkept_ = true;
    }
    ended_ = true;
  }
  // A reason of our own goes first: it is the cause, and `error` already holds it.
  if (unkept_) {
    result = WebResult::DataError;
  } else if (failure != WebResult::Success) {
    result = failure;
    error = reason;
  } else if (status >= 400) {
    result = WebResult::ProtocolError;  // `error` holds the server's status line
  } else {
    result = WebResult::Success;
    error.clear();
  }
}

}  // namespace host
