#include <curl/curl.h>
#include <pthread.h>

#include <list>
#include <optional>
#include <thread>

#include "host/base/Folders.h"
#include "host/base/MainThread.h"
#include "host/web/FileReader.h"
#include "host/web/Transfer.h"

namespace host {

// One transfer as libcurl sees it.
struct WebWorker::Job {
  std::shared_ptr<WebTransfer> transfer;
  CURL* easy = curl_easy_init();
  curl_slist *headers = nullptr, *connect = nullptr;
  char reason[CURL_ERROR_SIZE] = "";

  ~Job() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    curl_slist_free_all(connect);
  }
};

struct WebWorker::Parts {
  std::optional<FileReader> files{std::in_place};
  CURLM* multi = nullptr;
  std::list<Job> jobs;

  std::mutex lock;
  std::vector<std::shared_ptr<WebTransfer>> waiting;
  std::string authority;
  bool ending = false;
  std::thread thread;
};

namespace {

size_t OnBody(char* data, size_t one, size_t size, void* job) {
  auto& transfer = *static_cast<WebTransfer*>(job);
  return transfer.HasRoom(size) && transfer.Take(data, size) ? size : 0;
}

size_t OnHeader(char* data, size_t one, size_t size, void* job) {
  static_cast<WebTransfer*>(job)->TakeHeader({data, size});
  return size;
}

int OnProgress(void* job, curl_off_t, curl_off_t, curl_off_t, curl_off_t) { return static_cast<WebTransfer*>(job)->Cancelled(); }

bool IsAddress(std::string_view host) {
  return !host.empty() && (host[0] == '[' || host.find_first_not_of("0123456789.") == std::string_view::npos);
}

struct Target {
  std::string url;
  std::string connect;  // "name::address:"; empty where the name service tells the address
};

// A server that is asked by its number, and named in the header "Host", still has to prove that name: the URL gets it, and the number
// is only where to connect. Other servers, to which it may redirect, are looked up as usual.
Target TargetOf(const WebTransfer& transfer) {
  Target target{transfer.url, ""};
  std::string address = transfer.address;
  const std::string_view named = FindHeader(transfer.headers, "Host");
  if (address.empty() && named.empty()) return target;
  CURLU* parsed = curl_url();
  char *host = nullptr, *renamed = nullptr;
  curl_url_set(parsed, CURLUPART_URL, target.url.c_str(), 0);
  curl_url_get(parsed, CURLUPART_HOST, &host, 0);
  std::string name = host ? host : "";
  if (address.empty() && IsAddress(name)) {
    address = name;
    name = named.substr(0, named.find(':'));
    if (curl_url_set(parsed, CURLUPART_HOST, name.c_str(), 0) == CURLUE_OK &&
        curl_url_get(parsed, CURLUPART_URL, &renamed, 0) == CURLUE_OK)
      target.url = renamed;
  }
  if (address.find(':') != std::string::npos && address[0] != '[') address = "[" + address + "]";
  if (!address.empty()) target.connect = name + "::" + address + ":";
  curl_free(host);
  curl_free(renamed);
  curl_url_cleanup(parsed);
  return target;
}

WebResult Kind(CURLcode code) {
  if (code == CURLE_OK) return WebResult::Success;
  return code == CURLE_TOO_MANY_REDIRECTS ? WebResult::ProtocolError : WebResult::ConnectionError;
}

}  // namespace

WebWorker& WebWorker::The() {
  static WebWorker worker;
  return worker;
}

WebWorker::WebWorker() : parts_(std::make_unique<Parts>()) {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  parts_->multi = curl_multi_init();
  parts_->thread = std::thread([this] { Run(); });
  pthread_setname_np(parts_->thread.native_handle(), "web");
}

WebWorker::~WebWorker() {
  {
    std::lock_guard guard(parts_->lock);
    parts_->ending = true;
  }
  curl_multi_wakeup(parts_->multi);
  parts_->thread.join();
  parts_->files.reset();  // requests that end with it still wake the worker
  for (auto& transfer : parts_->waiting) transfer->request.reset();
  for (Job& job : parts_->jobs) {
    curl_multi_remove_handle(parts_->multi, job.easy);
    job.transfer->request.reset();
  }
  parts_->jobs.clear();
  curl_multi_cleanup(parts_->multi);
}

void WebWorker::Add(std::shared_ptr<WebTransfer> transfer) {
  if (!transfer->fromWebOnly && !Folders::FilePath(transfer->url).empty()) return The().parts_->files->Add(std::move(transfer));
  {
    std::lock_guard guard(The().parts_->lock);
    The().parts_->waiting.push_back(std::move(transfer));
  }
  Wake();
}

void WebWorker::Wake() { curl_multi_wakeup(The().parts_->multi); }

void WebWorker::CertificateAuthority(std::string_view file) {
  std::lock_guard guard(The().parts_->lock);
  The().parts_->authority = file;
}

std::string WebWorker::CertificateAuthority() {
  std::lock_guard guard(The().parts_->lock);
  return The().parts_->authority;
}

void WebWorker::Answer(const std::shared_ptr<WebTransfer>& transfer, WebResult result, std::string_view reason) {
  transfer->End(result, reason);
  if (!transfer->Cancelled()) MainThread::Post([transfer] { Finish(*transfer); });
}

void WebWorker::Finish(WebTransfer& transfer) {
  if (auto request = transfer.request) request->Finish();
}

void WebWorker::Begin(std::shared_ptr<WebTransfer> transfer) {
  if (transfer->Cancelled()) return;
  const auto [url, connect] = TargetOf(*transfer);
  Job& job = parts_->jobs.emplace_back();
  job.transfer = transfer;
  CURL* easy = job.easy;
  auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PRIVATE, &job);
  set(CURLOPT_ERRORBUFFER, job.reason);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // or whoever gives up waits for the name service, and all other transfers with him
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 32L);
  set(CURLOPT_CONNECTTIMEOUT, 0x7fffffL);  // only the whole request has a time-out
  set(CURLOPT_TIMEOUT_MS, long(transfer->timeout * 1000));
  if (transfer->stallTimeout > 0) {
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, long(transfer->stallTimeout));
  }
  if (transfer->speedLimit > 0) set(CURLOPT_MAX_RECV_SPEED_LARGE, curl_off_t(transfer->speedLimit));
  transfer->FindStart();
  if (transfer->first > 0 || transfer->last >= 0) {
    std::string range = std::to_string(transfer->first) + "-" + (transfer->last < 0 ? "" : std::to_string(transfer->last));
    set(CURLOPT_RANGE, range.c_str());
  }
  if (transfer->head) set(CURLOPT_NOBODY, 1L);
  if (transfer->post) {
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer->upload.size()));
    set(CURLOPT_POSTFIELDS, transfer->upload.c_str());
    job.headers = curl_slist_append(job.headers, "Expect:");  // or the body waits a second for the server's consent
  }
  for (auto& [name, value] : transfer->headers)
    job.headers = curl_slist_append(job.headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
  set(CURLOPT_HTTPHEADER, job.headers);
  if (!connect.empty()) {
    job.connect = curl_slist_append(nullptr, connect.c_str());
    set(CURLOPT_CONNECT_TO, job.connect);
  }
  {
    std::lock_guard guard(parts_->lock);
    if (!parts_->authority.empty()) set(CURLOPT_CAINFO, parts_->authority.c_str());
  }
  set(CURLOPT_WRITEFUNCTION, &OnBody);
  set(CURLOPT_WRITEDATA, transfer.get());
  set(CURLOPT_HEADERFUNCTION, &OnHeader);
  set(CURLOPT_HEADERDATA, transfer.get());
  set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
  set(CURLOPT_XFERINFODATA, transfer.get());
  set(CURLOPT_NOPROGRESS, 0L);
  curl_multi_add_handle(parts_->multi, easy);
}

void WebWorker::Run() {
  std::vector<std::shared_ptr<WebTransfer>> added;
  for (;;) {
    {
      std::lock_guard guard(parts_->lock);
      if (parts_->ending) return;
      added.swap(parts_->waiting);
    }
    for (auto& transfer : added) Begin(std::move(transfer));
    added.clear();
    for (auto job = parts_->jobs.begin(); job != parts_->jobs.end();) {
      auto next = std::next(job);
      if (job->transfer->Cancelled()) {
        curl_multi_remove_handle(parts_->multi, job->easy);
        parts_->jobs.erase(job);
      }
      job = next;
    }
    int running = 0, left = 0;
    curl_multi_perform(parts_->multi, &running);
    while (CURLMsg* message = curl_multi_info_read(parts_->multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      CURLcode code = message->data.result;
      Job* job = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &job);
      curl_multi_remove_handle(parts_->multi, job->easy);
      Answer(job->transfer, Kind(code), *job->reason ? job->reason : curl_easy_strerror(code));
      parts_->jobs.remove_if([job](Job& one) { return &one == job; });
    }
    curl_multi_poll(parts_->multi, nullptr, 0, 60'000, nullptr);
  }
}

}  // namespace host
