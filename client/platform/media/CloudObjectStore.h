#pragma once
// The chat's pictures and voices: their folder on the device, and the bucket through which they reach other players.
//
//   PrepareLocalFile(...)  ->  key  ->  UploadImgOrAudio(key, ...)        DownloadImage(key + TEX_FILE_EXT, ...)
//
// An upload blocks the thread that asks for it and reports there; one runs at a time. All else is for the main thread. The
// textures and clips that it hands out are the caller's to destroy.
#include <map>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/web/ObjectStorage.h"

namespace host {
class AudioClip;
class Texture;
class WebRequest;
}  // namespace host

namespace ZarnThird {

// The parts of one message's upload.
struct PutGroup {
  std::string realKey;  // the message's id
  std::vector<std::string> sendKeys;
  std::vector<bool> sendStatus;

  void addSendKey(const std::string& sendKey);
  bool UpdateSendStatus(const std::string& sendKey);  // true once all have arrived
};

class CloudObjectStore {
 public:
  using Text = const std::string&;

  static constexpr const char *TEX_FILE_EXT = ".png", *TEX_CTYPE = "image/png", *TEX_THUMB_EXT = "_thumb.png", *AUDIO_EXT = ".mp3",
                              *AUDIO_CTYPE = "audio/mp3";
  // What the user has just recorded or photographed, in the media folder.
  static constexpr const char *RECORDED_WAVE = "tmpTrans.wav", *RECORDED_VOICE = "tmpTrans.mp3", *PHOTO = "webCamImage.png";

  static Func<void, Text> OnUploadSuccess;  // the message's id; comes before the thumbnail is sent
  static Func<void> OnUploadFail;           // for each part that the service didn't take
  static Func<void, Text, host::Texture*> OnDownloadTextureSuccess;
  static Func<void, Text, host::AudioClip*> OnDownloadAudioSuccess;

  static CloudObjectStore& Inst();

  // Does nothing while there is a client. A put fails after `timeout` milliseconds without progress.
  void InitClient(Text url, Text bucketName, Text downloadUrl, Text appKey, Text appSecret, int32_t timeout);
  void InitDownloadUrl(Text downloadUrl);
  // Also while an upload is under way: what it is sending still arrives.
  void Dispose();

  // All three are empty for an empty name; the paths also for one that leads out of the media folder.
  std::string GetUrlByRealName(Text realName) const;
  std::string GetRealPathByRealName(Text realName) const;
  std::string GetRealPathByRealKey(Text realKey, bool isThumb) const;
  bool DoesBucketExist(Text bucketName) const;

  // A picture with a thumbnail of `tex`, which is destroyed; without `tex` a voice. Files that fail throw.
  void PrepareLocalFile(host::Texture* tex, Text fileToUpload, Text fileKey, int resizeW, int resizeH,
                        const Func<void, Text>& callback);
  // A picture without thumbnail.
  void PrepareLocalFile(Text fileToUpload, Text fileKey, const Func<void, Text>& callback);

  // Throws before InitClient. The same message may be sent again.
  void UploadImgOrAudio(Text realKey, int64_t messageId, bool isAudio, bool hasThumb);
  void AsyncPutObjectProgress(Text fileToUpload, Text saveKey, int64_t messageId, Text cType);
  void PutObjectCallback(const host::ObjectStorage::PutResult& result);

  // From the media folder where it is there already.
  void DownloadImage(Text fileName, Func<void, Text, host::Texture*> callback, Func<void> errCallback);
  void DownloadAudio(Text fileName, Func<void, host::AudioClip*> callback, Func<void> errCallback);

  // Destroys `tex`.
  void CreateThumbnail(host::Texture* tex, Text thumbFile, int resizeW, int resizeH, host::Texture*& newTex) const;
  void SaveFile(host::Texture* tex, Text filePath) const;
  void SaveFile(std::span<const uint8_t> png, Text filePath) const;
  static host::Texture* ScaleTexture(host::Texture* source, int newW, int newH);

 private:
  void Download(bool isAudio, Text fileName, std::function<void(host::WebRequest&)> arrived, Func<void> errCallback) const;

  // Replaced as a whole, since an upload's thread may be using it.
  struct Bucket {
    std::string name;
    std::shared_ptr<host::ObjectStorage::Config> config;
    std::optional<host::ObjectStorage> client;  // none after Dispose
  };
  std::shared_ptr<const Bucket> Current() const;
  void Replace(std::shared_ptr<const Bucket> bucket);

  mutable std::mutex _lock;
  std::shared_ptr<const Bucket> _bucket;  // under the lock
  std::string _downloadUrl;
  std::map<std::string, PutGroup> _groupSend;
};

}  // namespace ZarnThird
