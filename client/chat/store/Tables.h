#pragma once
// The store with all of its tables.
#include "chat/store/DBLogic.h"
#include "chat/store/TConversation.h"
#include "chat/store/TFriend.h"
#include "chat/store/TFriendRequest.h"
#include "chat/store/TGroup.h"
#include "chat/store/TMailBase.h"
#include "chat/store/TMessage.h"
#include "chat/store/TMessageLikeState.h"
#include "chat/store/TUser.h"
