#pragma once

#include <exception>
#include <memory>
#include <string>

#include "common/WebRequest.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

// Fetches design data from a published online spreadsheet. For development only.
class CSVImporter {
public:
    // Reads what the address answers, which is JSON in spite of the name, into a new record. Null, with an
    // error in the log, when that fails.
    template <class T>
    static Task<std::shared_ptr<T>> ImportGoogleSheetAsync(std::string getRequest) {
        const HttpResponse response = co_await WebRequest::GetAsync(std::move(getRequest));
        if (!IsDownloaded(response)) co_return nullptr;
        try {
            auto record = std::make_shared<T>(ReadJson<T>(response.Body));
            LogSuccess(response);
            co_return record;
        } catch (...) {
            LogFailure(std::current_exception(), response);
        }
        co_return nullptr;
    }

private:
    static bool IsDownloaded(const HttpResponse& response);
    static void LogSuccess(const HttpResponse& response);
    static void LogFailure(const std::exception_ptr& error, const HttpResponse& response);
};

}  // namespace ombrik
