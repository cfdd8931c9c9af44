// The synchronization with the content servers at launch.
#include <strings.h>

#include <filesystem>

#include "host/base/Md5.h"
#include "host/web/WebRequest.h"
#include "net/http/HttpUtil.h"
#include "resources/ReadFile.h"
#include "resources/ResLogger.h"
#include "resources/download/FileCheck.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources::Standard {
namespace {

// The packaged one, where the server has the same.
const VlkBundleMapItem* FindPackaged(const VlkBundleMapItem& item, const BundleMap& local) {
  auto* known = local.VlkBundleMapItemFromName(item.Name);
  return known && known->FinalName == item.FinalName && known->MD5 == item.MD5 ? known : nullptr;
}

// What the server's map has and the packaged one hasn't. Throws where it names files that may not be written.
std::vector<VlkBundleMapItem> Changes(const BundleMap& server, const BundleMap& local) {
  std::vector<VlkBundleMapItem> changed;
  std::unordered_set<std::string_view> names;
  std::unordered_map<std::string_view, const VlkBundleMapItem*> files;
  for (const VlkBundleMapItem& item : server.Bundles()) {
    if (FindPackaged(item, local)) continue;
    const bool isNewName = names.insert(item.Name).second;
    const VlkBundleMapItem& first = *files.try_emplace(item.FinalName, &item).first->second;
    const bool isOneFile = first.Size == item.Size && first.MD5 == item.MD5;
    if (!IsPlainFileName(item.FinalName) || item.Size < 0 || !isNewName || !isOneFile)
      throw std::runtime_error("The server's bundle map has a bad entry: " + item.ToString());
    changed.push_back(item);
  }
  return changed;
}

// Which of the files are on the device, complete.
STTask<std::vector<bool>> FindComplete(std::vector<VlkBundleMapItem> items, std::string folder) {
  std::vector<STTask<bool>> checks;  // several at a time
  for (const VlkBundleMapItem& item : items) checks.push_back(IsFile(folder + "/" + item.FinalName, item.Size, item.MD5));
  std::vector<bool> there;
  for (auto& check : checks) there.push_back(co_await check);
  co_return there;
}

// The version service names a map by its MD5, so that the content servers can't give another one.
bool FitsItsName(std::string_view map, std::string_view file) {
  const std::string_view name = file.substr(0, file.find('.'));
  return !IsMd5(name) || strcasecmp(host::Md5Text(map).c_str(), std::string(name).c_str()) == 0;
}

}  // namespace

void RemoteAssetProvider::Track(const char* event, const std::string& info) const {
  if (config_.TrackEventAction) config_.TrackEventAction(event, info);
}

void RemoteAssetProvider::SynchronizeResource(IRemoteSynchronizationHandler* handler, bool force) {
  if (started_ && !force) return ResLogger::Error("Synchronization already started");
  started_ = true;
  handler_ = handler;
  Synchronize(++round_);
}

STTask<> RemoteAssetProvider::Synchronize(int round) {
  Ref<RemoteAssetProvider> self = this;
  auto over = [&] { return !self || round != round_; };
  auto refuse = [&](const char* event) {
    Track(event);
    throw std::runtime_error(std::string(event) + " load fail");
  };
  std::string fault;
  try {
    BundleMap local, server;
    if (!config_.NoLocal) {
      Track("remoteLoadLocalMapTextStart");
      std::string text = co_await ReadText(config_.LocalPath + "/" + config_.LocalBundlemapFileName);
      if (over()) co_return;
      Track("remoteLoadLocalMapTextComplete");
      if (text.empty()) refuse("remoteLoadLocalBundleMapContentError");
      local.ReadFrom(text);
    }

    Track("remoteLoadServerMapTextStart");
    // A stored map saves the request. One that can't be used is fetched anew.
    std::string text = std::exchange(config_.LastRemoteBundleMap, "");
    std::vector<VlkBundleMapItem> changed;
    auto read = [&] {
      server.ReadFrom(text);
      changed = Changes(server, local);
    };
    if (!text.empty()) {
      try {
        read();
      } catch (const std::exception& e) {
        ResLogger::Error("The stored bundle map can't be used: {0}", e.what());
        text.clear();
      }
    }
    if (text.empty()) {
      text = co_await LoadServerMapText(round);
      if (over()) co_return;
      if (text.empty()) refuse("remoteLoadRemoteBundleMapContentError");
      read();
    }
    Track("remoteLoadServerMapTextComplete");
    Track("remoteLoadServerMapComplete");
    if (!config_.NoLocal) Track("remoteLoadLocalMapComplete");

    Track("remoteCompareMapStart");
    std::vector<bool> there = co_await FindComplete(changed, Folder());
    if (over()) co_return;
    Track("remoteCompareMapComplete");
    needsOfPackaged_.clear();
    for (const VlkBundleMapItem& item : server.Bundles()) {
      auto* packaged = FindPackaged(item, local);
      if (packaged && packaged->Dependencies != item.Dependencies) needsOfPackaged_[item.Name] = item.Dependencies;
    }
    Begin(changed, there, text);
  } catch (...) {
    fault = host::ExceptionText();
  }
  if (fault.empty() || over()) co_return;
  Track("synchronizeResourceError", fault);
  ResLogger::Error("synchronizeResourceError : {0}", fault);
  if (handler_)
    handler_->OnNetworkError(NetErrorType::SynchronizeResError, "", fault, {this, [this] { SynchronizeResource(handler_, true); }});
}

STTask<std::shared_ptr<host::WebRequest>> RemoteAssetProvider::Fetch(std::string url, std::string host) const {
  auto request = host::WebRequest::Get(url);
  if (!host.empty()) request->Header("Host", host);
  request->Timeout(config_.TimeOut);
  auto answer = std::make_shared<STTaskCompletionSource<>>();
  auto task = answer->Task();
  request->Send([answer = std::move(answer)](host::WebRequest&) { answer->SetResult(); });
  co_await task;
  co_return request;
}

// Asks the main server, then the backup; each by its name, then by its number.
STTask<std::string> RemoteAssetProvider::LoadServerMapText(int round) {
  Ref<RemoteAssetProvider> self = this;
  for (;;) {
    std::string url, error;
    for (int step = 0; step < 4; ++step) {
      std::string base = step < 2 ? config_.RemoteURL : config_.RemoteBackURL, host = config_.RemoteHost;
      if (step % 2 && config_.GetRealIp) {
        std::string named = std::exchange(base, config_.GetRealIp(base));
        // The server still has to prove its name.
        if (host.empty() && base != named) host = SlgGame::HttpUtil::GetHost(named);
      }
      url = base + "/" + config_.RemoteBundlemapName;
      auto request = co_await Fetch(url, host);
      if (!self || round != round_) co_return "";
      bool refused = config_.CheckServerMapError && config_.CheckServerMapError();
      error = refused ? "refused" : request->Error();
      if (!refused && request->Result() == host::WebResult::Success) {
        std::string map = request->TakeText();
        if (FitsItsName(map, config_.RemoteBundlemapName)) {
          accessPreUrl_ = base;
          accessHost_ = host;
          co_return map;
        }
        error = "not the map of that name";
      }
      Track("remoteGetNetServerMapTextError", url + "-" + error);
    }
    const std::string fault = "No content server gives the bundle map: " + url + ": " + error;
    if (!handler_) throw std::runtime_error(fault);
    ResLogger::Error("{0}", fault);
    auto retry = std::make_shared<STTaskCompletionSource<>>();
    auto decision = retry->Task();
    handler_->OnNetworkError(NetErrorType::DownBundleMap, url, error, [retry = std::move(retry)] { retry->TrySetResult(); });
    co_await decision;
    if (!self || round != round_) co_return "";
  }
}

void RemoteAssetProvider::Begin(const std::vector<VlkBundleMapItem>& changed, const std::vector<bool>& there,
                                const std::string& serverMap) {
  int64_t total = 0;
  missing_.clear();
  updating_.clear();
  asked_.clear();
  failed_.clear();
  // An earlier map may have had other files.
  webResLoader_.BeginAnew();
  bundleMap_.clear();
  bundleFileMap_.clear();
  rawFileMapping_.clear();
  Track("remoteRegiestBundleMapStart");
  for (size_t i = 0; i < changed.size(); ++i) {
    Info info = Register(changed[i]);
    // A download of its last version, if one still runs, would end by taking it away.
    info->IsFileComplete = there[i] && !webResLoader_.Find(PathOf(*info));
    if (IsThere(*info)) continue;
    total += info->Size;
    missing_.push_back(info);
    updating_.insert(info->Name);
    // Only a digest can tell whether the rest would fit to what is there.
    std::error_code none;
    bool part = std::filesystem::file_size(PathOf(*info), none) < uintmax_t(info->Size) && !none;
    if (!part || !config_.FileTransferResume || !IsMd5(info->MD5)) std::filesystem::remove(PathOf(*info), none);
  }
  Track("remoteRegiestBundleMapComplete");
  Track("overallCheckComplete");
  if (handler_) handler_->ReportDownloadSize(0, total);
  if (handler_) handler_->OnGotRemoteBundleMapInfo(serverMap);
  if (total < 1) return GoGetWebResFromServer(nullptr, false);
  if (handler_)
    handler_->ShowUpdateConfirmation(total, {this, &RemoteAssetProvider::GoGetWebResFromServer},
                                     {this, &RemoteAssetProvider::Pause}, {this, &RemoteAssetProvider::DoStop});
}

void RemoteAssetProvider::GoGetWebResFromServer(const std::vector<std::string>* bundleNames, bool isPrioritize) {
  if (!isPrioritize) Pause(false);  // what is needed at once comes also while the player holds back the rest
  if (!updating_.empty() && handler_) handler_->OnBeginDownload();
  DownloadMissing(bundleNames, isPrioritize);
}

void RemoteAssetProvider::DownloadMissing(const std::vector<std::string>* bundleNames, bool isPrioritize) {
  std::unordered_set<Info> wanted;
  if (bundleNames) {
    std::vector<Info> open;
    for (const std::string& name : *bundleNames) {
      const Info own = GetBundleInfoByName(name);
      open.push_back(own ? own : manager_.GetBundleInfoByName(name));
    }
    while (!open.empty()) {
      const Info info = std::move(open.back());
      open.pop_back();
      if (!info || !wanted.insert(info).second) continue;
      for (const std::string& name : manager_.Needs(*info)) open.push_back(manager_.GetBundleInfoFor(*info, name));
    }
  }
  for (const Info& info : missing_) {
    if (!updating_.contains(info->Name) || (bundleNames && !wanted.contains(info))) continue;
    // Asked for a second time, a file may come before others.
    bool fresh = asked_.insert(info->Name).second;
    std::erase(failed_, info->Name);
    Download(
        info,
        [this, name = info->Name, fresh, round = round_](const std::string& error) {
          if (fresh && round == round_) OnGetWebRes(name, error);
        },
        isPrioritize);
  }
  EndRound();
}

void RemoteAssetProvider::OnGetWebRes(const std::string& name, const std::string& error) {
  asked_.erase(name);
  if (error.empty()) {
    updating_.erase(name);
    if (Info info = GetBundleInfoByName(name)) info->IsFileComplete = true;
  } else {
    ResLogger::Error("[RemoteAssetProvider] OnGetWebRes failed, res : {0}, error : {1}", name, error);
    failed_.push_back(name);
  }
  EndRound();
}

// When all files that were asked for have ended: tells what failed, or that everything is there.
void RemoteAssetProvider::EndRound() {
  if (!started_ || !asked_.empty()) return;
  if (updating_.empty()) {
    started_ = false;
    missing_.clear();
    if (auto handler = std::exchange(handler_, nullptr)) handler->OnDownloadCompleted();
  } else if (!failed_.empty()) {
    isPaused_ = true;
    auto failed = std::exchange(failed_, {});
    std::string names;
    for (const std::string& name : failed) names += (names.empty() ? "" : ", ") + name;
    auto again = [this, failed] {
      Pause(false);
      DownloadMissing(&failed, false);
    };
    if (handler_) handler_->OnNetworkError(NetErrorType::DownBundleInfo, names, "Download failed with one round", {this, again});
  }
}

void RemoteAssetProvider::DoStop() {
  for (const std::string& name : webResLoader_.Stop()) asked_.erase(name);
  EndRound();
}

}  // namespace Velkin::Resources::Standard
