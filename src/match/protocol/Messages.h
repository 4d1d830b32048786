#pragma once

// The messages of a match by name. Whoever reads or fills one includes PlayerService.pb.h.
namespace CcgRpc {
class CardCommandItem;
class CardCommandList;
class CardCommandState;
class CardLink;
class CardPosition;
class Decision;
class Doinker;
class Enchantment;
class FloatingCards;
class FullGameState;
class Hanger;
class HistoryCard;
class HistoryInputVisualization;
class HistoryItem;
class HistoryLane;
class HistoryPlayer;
class HistoryPlayerDescription;
class HistoryQueue;
class InitClient;
class InputVisualization;
class Interrupt;
class MessageDynamicCardLane;
class NetDynamicGameZone;
class NetStaticGameZone;
class OpponentCardCommandList;
class PlayerDescription;
class RetryInfo;
class TreasureHuntState;
enum BoardLaneTarget : int;
enum EnchantmentType : int;
enum HistoryType : int;
enum RejectReason : int;
}  // namespace CcgRpc
