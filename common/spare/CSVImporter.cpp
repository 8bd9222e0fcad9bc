/*
 * Checks and logs the outcome of a download for the coroutine in the header. IsDownloaded decides
 * whether parsing begins at all, and the other two report how it went.
 */
#include "common/spare/CSVImporter.h"

#include "platform/core/Log.h"

namespace ombrik {

bool CSVImporter::IsDownloaded(const HttpResponse& response) {
    if (!WebRequest::HadErrors(response)) return true;
    Log::Error("Error downloading CSV: " + response.ErrorText);
    return false;
}

void CSVImporter::LogSuccess(const HttpResponse& response) {
    Log::Information("Successfully parsed " + response.Body);
}

void CSVImporter::LogFailure(const std::exception_ptr& error, const HttpResponse& response) {
    constexpr std::size_t shownLength = 500;
    try {
        // Rethrowing gives access to the type behind the pointer; an exception that matches
        // neither handler passes on to the caller.
        std::rethrow_exception(error);
    } catch (const JsonError& mismatch) {
        Log::Error("JSON deserialization error: " + std::string(mismatch.what()) +
                   " Check the structure of the JSON and the members of the record. Content: " +
                   response.Body.substr(0, shownLength) + "...");
    } catch (const std::exception& other) {
        Log::Error("An unexpected error occurred during JSON parsing: " + std::string(other.what()));
    }
}

}  // namespace ombrik
