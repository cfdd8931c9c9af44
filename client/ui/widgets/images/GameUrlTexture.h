#pragma once
#include "host/canvas/Image.h"
#include "ui/framework/GameUIComponent.h"

namespace host {
class WebRequest;
}

namespace VlkGame {

// Shows a picture from a web address on the raw image of its node, with the placeholder until it has come.
class GameUrlTexture : public GameUIComponent {
 public:
  int MaxRetryCount = 3;
  bool useCache = true;  // leaves a copy of each download for others; it never reads one itself

  static std::string GetDownloadPath();  // of the copies

  std::string Url() const;  // the name of the texture that shows: its address, once it has come
  void Url(const std::string& url);
  host::RawImage* RawImage() const { return tex_; }
  void SetGray(bool gray) override;

  bool IsLoading() const;
  void StartLoadingTexture();
  void StopLoading();
  void ReleaseTexture();
  void LoadingFinish(host::WebRequest* operation);
  void LoadingFailed();

  void OnInit() override;
  void Dispose() override;
  using GameUIComponent::Dispose;

 protected:
  void OnDestroyed() override;

 private:
  void OnAnswer(host::WebRequest& request);
  void Show(host::WebRequest& request);
  void KeepCopy(const std::string& bytes) const;
  std::string_view WithoutQuery() const { return std::string_view(url_).substr(0, url_.find_first_of("?#")); }

  Ref<host::RawImage> tex_;
  std::string url_;
  Ref<host::Texture> cacheTexture_;
  int curRetryCount_ = 0;
  std::shared_ptr<host::WebRequest> webRequest_;
};

}  // namespace VlkGame
