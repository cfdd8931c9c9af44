#include "host/objects/DataAsset.h"

namespace host {

REGISTER(DataAsset);

}  // namespace host
