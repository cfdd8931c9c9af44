/*
 * Reads the server's position message into a ServerPos and has BigSceneUtils turn such a position
 * into a point of the scene.
 */
#include "worldmap/objects/components/Conversions.h"

#include "messages/game/basics.h"
#include "worldmap/scene/BigSceneUtils.h"

namespace SlgGame {

ServerPos::ServerPos(const Message::Vector2Msg& pos) : x(pos.X()), y(pos.Y()) {}

host::Vec3 WorldPosition(ServerPos pos) { return Velkin::BigSceneFx::BigSceneUtils::MsgMapPosToClientPosV3(pos.x, pos.y, true); }

}  // namespace SlgGame
