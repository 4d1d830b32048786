/*
 * Measures how fast an encrypted match connection carries history messages, beside the speed of
 * the encryption alone. Two clients with the same key are joined over a local socket; a thread
 * writes for the host while the benchmark's own thread receives for the player. Each iteration
 * times three things for the same number of messages: encrypting, carrying bytes encoded
 * beforehand, and carrying with encoding and parsing. The fastest round of each is turned into a
 * rate at the end.
 */
#include "match/protocol/TcpNetworkClient.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/Log.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using google::protobuf::MessageLite;

constexpr int MessagesEachRound = 1000;
// The writer pauses once it is more than this far ahead: with nothing received it sends messages 0
// to 100 and waits before 101. This bounds what piles up between the two ends.
constexpr int MostAhead = 100;

template <class Work>
double Seconds(Work work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// What a match mostly consists of: moved cards with their attributes.
CcgRpc::HistoryQueue MakeHistory(size_t size) {
    CcgRpc::HistoryQueue queue;
    // Cards are added until the encoded size reaches `size`, so the last one may carry it somewhat
    // over. A size of 0 gives an empty queue.
    for (int uid = 1; queue.ByteSizeLong() < size; ++uid) {
        auto& item = *queue.add_queue();
        item.set_type(CcgRpc::ACTION_MOVE_CARDS);
        item.set_acting_player_instance_id(1);
        item.set_asset_hash(-1);
        auto& card = *item.add_affected_cards_array();
        card.set_card_net_uid(uid);
        card.set_card_id(1234567890 + uid);
        card.mutable_current_position()->set_owning_player_uid(1);
        card.mutable_current_position()->set_game_zone_name(3);
        for (int i = 0; i < 30; ++i) {
            card.add_affected_attribute_name(i);
            card.add_affected_attribute_value(i % 5);
        }
    }
    return queue;
}

// Once a large picture has been freed, malloc keeps the pages of smaller things. The client is always in that state.
void FreeALargePicture() {
    // `DoNotOptimize` keeps the compiler from dropping an allocation that nobody uses. The 30 MiB
    // are freed again at the end of this statement.
    benchmark::DoNotOptimize(std::vector<char>(30 << 20).data());
}

class Connection {
public:
    Connection() {
        Log::SetConsole(false);
        FreeALargePicture();
        // Port 0 lets the system choose a free one, which the player is then told.
        SocketListener door("127.0.0.1", 0);
        _player.emplace("127.0.0.1", door.Port(), LoginData{"", "Ann"}, _key);
        Socket host = *door.Accept(std::chrono::seconds(10));
        // The login block is read off the socket before the host's client takes it over, so that
        // it does not stand in front of the messages.
        LoginBlock block;
        host.Read(block);
        _host.emplace(std::move(host), _key);
    }

    // `receive` returns how many messages it took, and 0 means to wait a little and ask again. The
    // writer uses `message` and `received` by reference, so it is joined before they can go away.
    template <class Receive>
    void Carry(const MessageLite& message, int count, Receive receive) {
        std::atomic<int> received = 0;
        std::thread writer([&] {
            for (int i = 0; i < count; ++i) {
                while (i - received > MostAhead)
                    std::this_thread::sleep_for(std::chrono::microseconds(50));
                _host->WriteMessage(MatchMessageType::HistoryQueue, message);
            }
        });
        while (received < count) {
            if (int arrived = receive(*_player))
                received += arrived;
            else
                std::this_thread::sleep_for(std::chrono::microseconds(50));
        }
        writer.join();
    }

private:
    EncryptionKey _key = ZAVOEncryption::GenerateKey();
    std::optional<TcpNetworkClient> _player;
    std::optional<TcpNetworkClient> _host;
};

int TakeOne(TcpNetworkClient& player) {
    return player.GetNextMessage().has_value();
}

// Counts only history messages, and the new inbox for each call keeps earlier ones from being
// counted twice.
int ParseAll(TcpNetworkClient& player) {
    PlayerInbox inbox;
    player.ExtractMessagesFromNetworkStream(inbox);
    return static_cast<int>(inbox.HistoryMessages.size());
}

void CarryHistory(benchmark::State& state) {
    auto history = MakeHistory(state.range(0));
    std::string bytes = history.SerializeAsString();
    // A message without fields keeps the bytes as they are, so that the figure is the connection's, not the encoder's.
    CcgRpc::HistoryQueueAcknowledgement encoded;
    encoded.ParseFromString(bytes);

    Connection connection;
    ZAVOEncryption::Key key = ZAVOEncryption::GenerateKey();
    std::vector<uint8_t> text(bytes.begin(), bytes.end());
    std::array<uint8_t, ZAVOEncryption::TagSize> tag;
    // The fastest rounds count, because slower ones tell of other programs.
    double alone = 1e9, carried = 1e9, whole = 1e9;
    for (auto _ : state) {
        alone = std::min(alone, Seconds([&] {
                             for (int i = 0; i < MessagesEachRound; ++i)
                                 ZAVOEncryption::Encrypt(text, tag, key);
                         }));
        carried = std::min(carried, Seconds([&] { connection.Carry(encoded, MessagesEachRound, TakeOne); }));
        whole = std::min(whole, Seconds([&] { connection.Carry(history, MessagesEachRound, ParseAll); }));
    }
    // 64 KiB a message make about 65.5 MB a round, so a round of 0.1 s gives 655 MB/s. Only the
    // payload is counted.
    double megabytes = 1e-6 * static_cast<double>(bytes.size()) * MessagesEachRound;
    state.counters["MB/s carried"] = megabytes / carried;
    state.counters["MB/s secretbox alone"] = megabytes / alone;
    // Both times are for the same bytes, so their ratio is that of the speeds: 0.05 s alone and
    // 0.1 s carried give 50 %.
    state.counters["% of secretbox alone"] = 100 * alone / carried;
    state.counters["MB/s with encoding and parsing"] = megabytes / whole;
}
BENCHMARK(CarryHistory)->Arg(64 << 10)->Arg(1 << 10)->Iterations(40)->Unit(benchmark::kMillisecond);

}  // namespace
