/*
 * Keeps chat pictures and voices in one folder, sends them to a storage bucket and fetches those
 * of other players. PrepareLocalFile stores a file under the MD5 of its key; UploadImgOrAudio
 * sends it under the same name, and PutObjectCallback ticks off the parts in _groupSend until the
 * message is complete. A download tries the kept copy first and the net after it. InitClient has
 * to come before an upload, which keeps the bucket it started with even if Dispose replaces it
 * meanwhile.
 */
#include "platform/media/CloudObjectStore.h"

#include <filesystem>

#include "engine/core/D.h"
#include "game/TimeMod.h"
#include "host/base/Files.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/draw/Graphics.h"
#include "host/draw/Texture.h"
#include "host/sound/SoundSource.h"
#include "host/web/WebRequest.h"
#include "net/http/HttpUtil.h"
#include "net/http/WebMedia.h"
#include "util/CommonUtil.h"
#include "util/SysUtil.h"

namespace ZarnThird {
namespace {

namespace fs = std::filesystem;
using host::Texture;
using VlkGame::D;

std::string MediaFolder() { return SlgGame::CommonUtil::GetLocalStoragePath() + "/OSS"; }

// Names come in other players' messages. To the HTTP layer a ";" begins another address, which could be any file.
bool StaysInside(const std::string& name) {
  const fs::path path(name);
  // The view is given its length so that the zero byte counts as a character to look for. Any ".."
  // is refused, even in "a/../b.png", which would stay inside.
  return !name.empty() && name.find_first_of(std::string_view(";\0", 2)) == name.npos && path.is_relative() &&
         std::ranges::find(path, "..") == path.end();
}

// Where the recorder and the camera write: what another player sends must not take the place of the user's own.
bool IsForOwn(const std::string& name) {
  // Normalized first, so that "./tmpTrans.mp3" is recognized as well. Looking at the first part
  // also refuses "tmpTrans.mp3/x", which would need a folder in the file's place. The name must
  // not be empty; Download makes sure of that before it asks.
  const fs::path first = *fs::path(name).lexically_normal().begin();
  return first == CloudObjectStore::RECORDED_WAVE || first == CloudObjectStore::RECORDED_VOICE || first == CloudObjectStore::PHOTO;
}

void Use(const std::string& path) { SlgGame::WebMedia::UseFiles(MediaFolder(), {path}); }

void Store(const std::string& path, std::string_view bytes) {
  // A name may have folders of its own, as in "a/b.png". An error in making them is left to the
  // write, which needs them.
  std::error_code seenInWriting;
  fs::create_directories(fs::path(path).parent_path(), seenInWriting);
  host::WriteFile(path, bytes);
  Use(path);
}

// A picture or voice of the chat, and who wants it.
struct Medium {
  bool isAudio;
  std::string path, url;
  std::function<void(host::WebRequest&)> arrived;
  Func<void> failed;

  void Complain(const std::string& error) const {
    D::Error("[OSS] Download{0} url :{1}, errorInfo :{2}", isAudio ? "Audio" : "Image", url, error);
  }
};

// Runs at most twice for a medium: a kept copy that fails leads to a second call for the address
// on the net, and a failure there is final. The handlers hold copies of the medium, so they don't
// depend on this call's variables.
void Fetch(Medium medium, bool fromKeptCopy) {
  SlgGame::HttpReqInfo info;
  info.IsLocal = fromKeptCopy;
  info.UrlsStr = fromKeptCopy ? medium.path : medium.url;
  info.MReqType = medium.isAudio ? SlgGame::EReqType::Audio : SlgGame::EReqType::Texture;
  info.SuccResult = {[=](host::WebRequest& request) {
    try {
      // A kept copy is only marked as used; what came from the net is written first, over a
      // damaged copy if there was one.
      if (fromKeptCopy) Use(medium.path);
      else Store(medium.path, request.Text());
    } catch (const std::exception& error) {
      medium.Complain(error.what());  // a full disk is no reason not to show it
    }
    medium.arrived(request);
  }};
  info.FailResult = {[=](const std::string& error, const std::string& asked, int32_t, bool byHttpDns) {
    if (byHttpDns) medium.Complain(error);
    // A failure may be reported while another address is still to be tried; only an empty `asked`
    // is the end.
    const bool hasGivenUp = asked.empty();
    if (!hasGivenUp) return;
    if (fromKeptCopy) Fetch(medium, false);  // the copy is damaged
    else if (medium.failed) medium.failed();
  }};
  SlgGame::HttpUtil::Inst().DoRequest(std::move(info));
}

}  // namespace

// Both lists grow together: a key and its status share an index.
void PutGroup::addSendKey(const std::string& sendKey) {
  sendKeys.push_back(sendKey);
  sendStatus.push_back(false);
}

// A key that isn't listed changes nothing, but the answer still tells whether all listed parts
// have arrived.
bool PutGroup::UpdateSendStatus(const std::string& sendKey) {
  if (auto found = std::ranges::find(sendKeys, sendKey); found != sendKeys.end())
    sendStatus.at(size_t(found - sendKeys.begin())) = true;
  return std::ranges::count(sendStatus, false) == 0;
}

Func<void, const std::string&> CloudObjectStore::OnUploadSuccess;
Func<void> CloudObjectStore::OnUploadFail;
Func<void, const std::string&, Texture*> CloudObjectStore::OnDownloadTextureSuccess;
Func<void, const std::string&, host::AudioClip*> CloudObjectStore::OnDownloadAudioSuccess;

CloudObjectStore& CloudObjectStore::Inst() {
  static CloudObjectStore inst;
  return inst;
}

// The caller gets a share of its own, so the bucket and its client live on while in use, even
// after Replace.
std::shared_ptr<const CloudObjectStore::Bucket> CloudObjectStore::Current() const {
  std::lock_guard hold(_lock);
  return _bucket;
}

void CloudObjectStore::Replace(std::shared_ptr<const Bucket> bucket) {
  std::lock_guard hold(_lock);
  // The swap leaves the old bucket in the parameter, which outlasts the lock guard: a client that
  // dies with it does so outside the lock.
  _bucket.swap(bucket);
}

void CloudObjectStore::InitClient(Text url, Text bucketName, Text downloadUrl, Text appKey, Text appSecret, int32_t timeout) {
  // A repeated call changes nothing, not even the download address, until Dispose has taken the
  // client away.
  if (auto bucket = Current(); bucket && bucket->client) return;
  // Bucket and client share this one object, which is how the time set in UploadImgOrAudio gets to
  // the client.
  auto config = std::make_shared<host::ObjectStorage::Config>();
  *config = {.checkMd5 = true, .timeout = timeout};
  Replace(std::make_shared<Bucket>(bucketName, config, host::ObjectStorage(url, appKey, appSecret, config)));
  InitDownloadUrl(downloadUrl);
}

void CloudObjectStore::Dispose() {
  // An empty bucket, not a null one: later uploads then return quietly, while an upload before
  // InitClient throws.
  if (Current()) Replace(std::make_shared<Bucket>());
}

void CloudObjectStore::InitDownloadUrl(Text downloadUrl) {
  _downloadUrl = downloadUrl;
  fs::create_directories(MediaFolder());
}

std::string CloudObjectStore::GetUrlByRealName(Text realName) const {
  return realName.empty() ? "" : _downloadUrl + "/" + realName;
}

std::string CloudObjectStore::GetRealPathByRealName(Text realName) const {
  // The paths by key come through here too, so one check covers them all.
  return StaysInside(realName) ? MediaFolder() + "/" + realName : "";
}

std::string CloudObjectStore::GetRealPathByRealKey(Text realKey, bool isThumb) const {
  // The key "ab" gives "ab.png", or "ab_thumb.png" for the thumbnail.
  return realKey.empty() ? "" : GetRealPathByRealName(realKey + (isThumb ? TEX_THUMB_EXT : TEX_FILE_EXT));
}

// False also without a client or after an error, so it doesn't prove that the bucket is missing.
bool CloudObjectStore::DoesBucketExist(Text bucketName) const {
  try {
    auto bucket = Current();
    return bucket && bucket->client && bucket->client->DoesBucketExist(bucketName);
  } catch (...) {
    D::Error("[OSS] Func DoesBucketExist error : {0}", host::ExceptionText());
    return false;
  }
}

void CloudObjectStore::PrepareLocalFile(Texture* tex, Text fileToUpload, Text fileKey, int resizeW, int resizeH,
                                        const Func<void, Text>& callback) {
  // The same fileKey gives the same key, so preparing it again overwrites the earlier files. The
  // callback gets the key without extension, as UploadImgOrAudio wants it.
  const std::string key = Utils::SysUtil::GetMD5Str(fileKey);
  // Comes before the thumbnail: if reading or storing fails here, `tex` has not been destroyed
  // yet.
  Store(GetRealPathByRealName(key + (tex ? TEX_FILE_EXT : AUDIO_EXT)), host::ReadFile(fileToUpload));
  if (tex) {
    Texture* thumbnail = nullptr;
    CreateThumbnail(tex, GetRealPathByRealKey(key, true), resizeW, resizeH, thumbnail);
    // Only the thumbnail's file is needed.
    host::Destroy(thumbnail);
  }
  if (callback) callback(key);
}

void CloudObjectStore::PrepareLocalFile(Text fileToUpload, Text fileKey, const Func<void, Text>& callback) {
  const std::string key = Utils::SysUtil::GetMD5Str(fileKey);
  Store(GetRealPathByRealKey(key, false), host::ReadFile(fileToUpload));
  if (callback) callback(key);
}

void CloudObjectStore::UploadImgOrAudio(Text realKey, int64_t messageId, bool isAudio, bool hasThumb) {
  auto bucket = Current();
  if (!bucket) throw std::logic_error("[OSS] an upload before InitClient");
  if (!bucket->client) return;
  // A service refuses what was signed long ago, as it would seem before the server's time is known.
  auto& time = SlgGame::TimeMod::Inst();
  bucket->config->customEpoch = time.HasSyncServerTime ? time.GetServerTime() : 0;
  const std::string id = std::to_string(messageId), name = realKey + (isAudio ? AUDIO_EXT : TEX_FILE_EXT);
  // A new group replaces any earlier one of this message, so sending it again starts with nothing
  // ticked off.
  PutGroup& group = _groupSend[id] = PutGroup{.realKey = id};
  group.addSendKey(name);
  // The put blocks and reports before it returns. At that moment the group holds this one name, so
  // its arrival completes the message and OnUploadSuccess is called.
  AsyncPutObjectProgress(GetRealPathByRealName(name), name, messageId, isAudio ? AUDIO_CTYPE : TEX_CTYPE);
  if (isAudio || !hasThumb) return;
  // Listed by its path, which no completion names: the message doesn't report a second time.
  const std::string thumbnail = GetRealPathByRealKey(realKey, true);
  // The thumbnail reports as "ab_thumb.png", but the group lists its full path. That entry stays
  // open, so the group doesn't count as complete again.
  group.addSendKey(thumbnail);
  AsyncPutObjectProgress(thumbnail, realKey + TEX_THUMB_EXT, messageId, TEX_CTYPE);
}

void CloudObjectStore::AsyncPutObjectProgress(Text fileToUpload, Text saveKey, int64_t messageId, Text cType) {
  auto bucket = Current();
  if (!bucket || !bucket->client) return;
  try {
    // The state ties the result to its message: "42,ab.png" for message 42. What throws before
    // PutObjectCallback is entered is logged below, without a call of OnUploadFail.
    PutObjectCallback(
        bucket->client->Put(bucket->name, saveKey, host::ReadFile(fileToUpload), cType, Format("{0},{1}", messageId, saveKey)));
  } catch (const host::StorageError& error) {
    D::Error("[OSS] Func AsyncPutObjectProgress error code: {0}; Error info: {1}. \nRequestID:{2}\tHostID:{3}", error.code,
             host::ExceptionText(), error.requestId, error.hostId);
  } catch (...) {
    D::Error("[OSS] Func AsyncPutObjectProgress error info: {0}", host::ExceptionText());
  }
}

void CloudObjectStore::PutObjectCallback(const host::ObjectStorage::PutResult& result) {
  try {
    // Comes first, so that a failed put goes to the catch before anything is ticked off.
    result.End();
    // The first comma is the right one, since the id before it is a plain number; the name may
    // contain others.
    const size_t comma = result.state.find(',');
    if (comma == std::string::npos) throw std::invalid_argument("a put without its object's name");
    const std::string id = result.state.substr(0, comma);
    auto group = _groupSend.find(id);
    // The part is ticked off before the listener is looked at, so the status is right without one
    // too. A listener that throws ends in the catch, and OnUploadFail is then called as well.
    if (group != _groupSend.end() && group->second.UpdateSendStatus(result.state.substr(comma + 1)) && OnUploadSuccess)
      OnUploadSuccess(id);
  } catch (...) {
    if (OnUploadFail) OnUploadFail();
    D::Error("[OSS] Func PutObjectCallback error info: {0}", host::ExceptionText());
  }
}

void CloudObjectStore::Download(bool isAudio, Text fileName, std::function<void(host::WebRequest&)> arrived,
                                Func<void> errCallback) const {
  Medium medium{isAudio, GetRealPathByRealName(fileName), GetUrlByRealName(fileName), std::move(arrived), std::move(errCallback)};
  // The empty path is tested first, because IsForOwn needs a name. A refused name calls `failed`
  // before this returns, not later as a request would.
  if (medium.path.empty() || IsForOwn(fileName)) {
    medium.Complain("no name of the media folder");
    if (medium.failed) medium.failed();
    return;
  }
  std::error_code unreadable;
  // If the file can't be examined, it counts as not kept and is fetched from the net.
  const bool isKept = fs::is_regular_file(medium.path, unreadable);
  Fetch(std::move(medium), isKept);
}

void CloudObjectStore::DownloadImage(Text fileName, Func<void, Text, Texture*> callback, Func<void> errCallback) {
  auto arrived = [=](host::WebRequest& request) {
    if (!callback && !OnDownloadTextureSuccess) return;  // nobody would destroy it
    auto* texture = new Texture(std::any_cast<host::Picture>(std::move(request.content)));
    texture->Name(fileName);
    // The callback and the general listener get the same texture, so only one of them may destroy
    // it, and not while the other still needs it.
    if (callback) callback(fileName, texture);
    if (OnDownloadTextureSuccess) OnDownloadTextureSuccess(fileName, texture);
  };
  Download(false, fileName, arrived, std::move(errCallback));
}

void CloudObjectStore::DownloadAudio(Text fileName, Func<void, host::AudioClip*> callback, Func<void> errCallback) {
  auto arrived = [=](host::WebRequest& request) {
    // Without a taker no clip is made, but Fetch has already dealt with the file.
    if (!callback && !OnDownloadAudioSuccess) return;
    auto wave = std::any_cast<std::shared_ptr<const host::Wave>>(std::move(request.content));
    // A voice that would be streamed counts as a failure: the caller gets errCallback and no clip.
    if (wave->Streams()) {
      D::Error("[OSS] DownloadAudio {0} is too long for a voice message", fileName);
      if (errCallback) errCallback();
      return;
    }
    auto* clip = new host::AudioClip(std::move(wave));
    if (callback) callback(clip);
    if (OnDownloadAudioSuccess) OnDownloadAudioSuccess(fileName, clip);
  };
  Download(true, fileName, arrived, errCallback);
}

// `tex` is gone even if storing fails, while newTex is written only on success. It is written
// last, so both may be the same variable, as in SaveAs.
void CloudObjectStore::CreateThumbnail(Texture* tex, Text thumbFile, int resizeW, int resizeH, Texture*& newTex) const {
  Texture* scaled = ScaleTexture(tex, resizeW, resizeH);
  host::Destroy(tex);
  try {
    SaveFile(scaled, thumbFile);
  } catch (...) {
    host::Destroy(scaled);
    throw;
  }
  newTex = scaled;
}

void CloudObjectStore::SaveFile(Texture* tex, Text filePath) const { SaveFile(tex->Read().Png(), filePath); }
void CloudObjectStore::SaveFile(std::span<const uint8_t> png, Text filePath) const {
  Store(filePath, {reinterpret_cast<const char*>(png.data()), png.size()});
}

Texture* CloudObjectStore::ScaleTexture(Texture* source, int newW, int newH) {
  // Takes the nearest pixel without blending. The setting stays on the source, which
  // CreateThumbnail destroys right afterwards.
  source->FilterMode(host::Filter::Point);
  // The pointer gives the temporary target back, also if reading it throws. Proportions are up to
  // the caller: 1000 x 500 drawn into 100 x 100 comes out squeezed.
  std::unique_ptr<host::RenderTexture, decltype(&host::RenderTexture::Release)> target(host::RenderTexture::Temporary(newW, newH),
                                                                                       host::RenderTexture::Release);
  host::Graphics::Blit(source, target.get());
  return new Texture(target->Read(), true);
}

}  // namespace ZarnThird
