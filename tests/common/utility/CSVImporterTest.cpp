/*
 * Imports a record over HTTP from a local server and checks the result together with the log.
 * Import starts the download and runs the main thread's pending work until the task is done. Each
 * path of the server stands for one outcome: a good record, unfit JSON, a redirect or a missing
 * page.
 */
#include "common/spare/CSVImporter.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/system/LoopbackServer.h"
#include "platform/system/MainThread.h"

namespace ombrik {

struct SheetRow {
    DESCRIBED_RECORD(SheetRow)
    int Power = 0;
};
DESCRIBE(SheetRow, Power)

namespace {

std::shared_ptr<SheetRow> Import(const std::string& url) {
    const auto import = CSVImporter::ImportGoogleSheetAsync<SheetRow>(url);
    while (!import.IsDone()) {
        // The task needs RunPending on this thread to finish, so merely waiting would hang. Ten
        // seconds without new work end the loop.
        if (!MainThread::WaitForPending(std::chrono::seconds(10))) break;
        MainThread::RunPending();
    }
    return import.Result();
}

TEST(CSVImporterTest, GivesTheRecordOrSaysWhyNot) {
    // The padding makes the body 617 characters long, so the logged content must be cut after 500.
    const std::string misfit = R"({"Power": "none"})" + std::string(600, ' ');
    const LoopbackServer server([&](const LoopbackServer::Request& request) {
        if (request.Target() == "/good") return LoopbackServer::Answer("200 OK", R"({"Power": 7})");
        if (request.Target() == "/misfit") return LoopbackServer::Answer("200 OK", misfit);
        if (request.Target() == "/moved")
            return LoopbackServer::Answer("302 Found", "", "Location: /good\r\n");
        return LoopbackServer::Answer("404 Not Found", "");
    });
    LogCapture log;
    const auto record = Import(server.Url("/good"));
    ASSERT_TRUE(record);
    EXPECT_EQ(record->Power, 7);
    EXPECT_TRUE(log.Contains(LogLevel::Information, R"(Successfully parsed {"Power": 7})"));

    EXPECT_FALSE(Import(server.Url("/misfit")));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "JSON deserialization error: "));
    EXPECT_TRUE(log.Messages(LogLevel::Error).back().ends_with("Content: " + misfit.substr(0, 500) + "..."));
    EXPECT_FALSE(Import(server.Url("/missing")));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error downloading CSV: "));

    EXPECT_TRUE(Import(server.Url("/moved")));
    // The header is set for requests in general, so the importer's own request carries it. With
    // it, the redirect that worked a line earlier gives null.
    WebRequest::SetRequestHeader("Key", "secret");
    EXPECT_FALSE(Import(server.Url("/moved"))) << "the other host may not see it";
    WebRequest::SetRequestHeader("", "");
}

}  // namespace
}  // namespace ombrik
