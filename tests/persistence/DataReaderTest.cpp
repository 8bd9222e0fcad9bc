/*
 * Checks the verdict on whether this device's records or the server's count. Each case builds a
 * storage in which both sides once agreed on level 10, lets either side play on from there, and
 * hands the server's answer to the reader. The verdicts depend on the account, the level and the
 * time of play.
 */
#include "persistence/DataReader.h"

#include <gtest/gtest.h>

#include "persistence/RecordText.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/DateTime.h"
#include "server_client/messages/Storage.h"

namespace ombrik {
namespace {

// The losses make two texts differ even where their levels are equal.
std::string Progress(int level, int losses = 0) {
    GameParams progress;
    progress.AnalyticsTracking = level;
    progress.Loses = losses;
    return WriteRecord(progress);
}

TEST(DataReaderTest, JudgesBetweenTwoDevices) {
    struct Side {
        int Level = 10;
        int PlayedAt = 0;  // the hour; 0 if it hasn't since both were alike, with level 10
    };
    struct Case {
        Side Here, There;
        Verdict Expected;
        const char* Account = "ours";
    };
    const std::string& key = DataReader::LevelKey();
    // The third case keeps level 12, played at one o'clock, against level 11 from two o'clock: the
    // level comes before the time. In the fourth the levels are equal, and the later hour decides.
    for (const Case& each : {
             Case{{11, 1}, {}, Verdict::Unchallenged},
             Case{{}, {10, 1}, Verdict::Theirs},
             Case{{12, 1}, {11, 2}, Verdict::Ours},
             Case{{11, 1}, {11, 2}, Verdict::Theirs},
             Case{{12, 2}, {11, 1}, Verdict::OtherAccount, "other"},
             Case{{11, 1}, {0}, Verdict::NewAccount, "new"},
         }) {
        const auto hour = [](int number) { return DateTime(2027, 1, 4, number, 0, 0); };
        const auto storage = std::make_shared<NakamaStorage>("device");
        storage->Load({key});
        storage->User = "ours";
        storage->Change(key, Progress(10), 0);
        // From here on both sides are known to have been alike at version "first".
        storage->Compare(key, Progress(10), "first");
        if (each.Here.PlayedAt > 0)
            storage->Change(key, Progress(each.Here.Level, 1), hour(each.Here.PlayedAt).ToUnixSeconds(),
                            false);
        // Without play on the server's side it still has the text and version that both agreed on,
        // so there is nothing to weigh against this device.
        StorageObject object{.Key = key, .Value = Progress(10), .Version = "first"};
        if (each.There.PlayedAt > 0) {
            object.Value = Progress(each.There.Level, 2);
            object.Version = "second";
            object.UpdateTime = hour(each.There.PlayedAt).ToIso();
        }
        ServerCopies theirs{.UserId = each.Account};
        // Level 0 stands for an account without any record, which gives an empty answer.
        if (each.There.Level > 0) theirs.Objects.push_back(object);
        EXPECT_EQ(DataReader(storage, nullptr).Judge(theirs), each.Expected)
            << each.Here.Level << " here, " << each.There.Level << " there";
    }
}

}  // namespace
}  // namespace ombrik
