#include "puzzle/spine/SpineResMgr.h"

#include "engine/core/AtRestart.h"

namespace Chess::Utility {

bool SpineResMgr::s_playing = true;
static const VlkGame::AtRestart renew([] {
  if (SpineResMgr::IsAlive()) SpineResMgr::GetInstance()->pool->BeginAnew();
});

void SpineResMgr::OnInit() {
  s_playing = true;
  pool = std::make_unique<InstantiateObjectPool>(transform());
  cacheMaxCount(15);
  cachePerObjectMaxCount(10);
}

void SpineResMgr::OnRelease() {
  s_playing = false;
  for (const std::string& key : pool->GetCacheObjectKeys()) pool->DestroyCache(key);
  pool.reset();  // what is still on its way would come to it until the end of the frame
}

}  // namespace Chess::Utility
