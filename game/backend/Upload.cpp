/*
 * Sends a record in two steps through one promise. Send posts it alone and shows the answer to
 * handleResponse; if that agrees, SendFiles loads the files, checks them and posts the same record
 * with them to the address in the answer. Records travel as untyped pointers beside their type
 * descriptions, and As finds the base part that is needed here. A failure in either step rejects
 * the promise that Send returned.
 */
#include "game/backend/Upload.h"

#include <algorithm>

using Engine::Component;
using Engine::Promise;
using Engine::Rejection;
using Quorvex::Net::ResponseStatus;

namespace ZarvoNet {
namespace {

// `type` must describe a record and be the very type that `record` points to. Cast finds the base
// within it, which need not lie at the same address.
template <class Base>
Base& As(const Engine::Type& type, const std::shared_ptr<void>& record) {
    return *static_cast<Base*>(static_cast<const Engine::RecordType&>(type).Cast(record.get(), typeid(Base)));
}

Promise<Upload::Response> Post(Component& listener, const Upload& upload, std::string_view address,
                               const std::vector<ZNFile>& files) {
    return ZNRequestHandler::Post(listener, address, upload.requestType, upload.request.get(),
                                  upload.responseType, files);
}

Rejection Refuse(const Upload& upload, ResponseStatus status, const std::string& message) {
    return Rejection(RequestFailure{{.status = status}, upload.operation + ": " + message});
}

// Throws at the first violation; as SendFiles is a coroutine, that becomes the rejection of its
// promise. Nothing has been sent to the upload address by then.
void Check(const Upload& upload, const std::vector<ZNFile>& files) {
    const auto refuse = [&](const std::string& message) {
        return Refuse(upload, ResponseStatus::WRONG_PARAMETERS, message);
    };
    const auto isIn = [](const auto& names, const ZNFile& file) {
        return std::ranges::find(names, file.name) != names.end();
    };
    // Each file is compared with those before it only, so the search ends at the file itself when
    // its name is new. Of two files called "blob", the second is refused.
    for (auto file = files.begin(); file != files.end(); ++file) {
        if (std::find_if(files.begin(), file, [&](const auto& other) { return other.name == file->name; }) !=
            file)
            throw refuse("Duplicate files sent: \"" + file->name + '"');
        if (!isIn(upload.requiredFiles, *file) && !isIn(upload.optionalFiles, *file))
            throw refuse("Unacceptable file sent: \"" + file->name +
                         "\". Files needs to be registered in the servlet as 'required' or 'optional'");
    }
    // Counts required names without a file: with "a" and "b" required and only "a" sent, one is
    // missing. Optional files may be absent.
    const auto missing = std::ranges::count_if(upload.requiredFiles, [&](std::string_view name) {
        return std::ranges::find(files, name, &ZNFile::name) == files.end();
    });
    if (missing > 0)
        throw refuse("Missing " + std::to_string(missing) +
                     " files. You need to send all required files, mark the file as 'optional' if it's not "
                     "required server-side.");
}

// Takes the upload and the address by value, because the coroutine is suspended while the files
// load and may outlive the answer that held the address.
Promise<Upload::Response> SendFiles(Component& listener, Upload upload, std::string url) {
    if (url.empty())
        throw Refuse(upload, ResponseStatus::INVALID_RESPONSE,
                     "Response didn't have an upload URL. You need to send all required files, mark the file "
                     "as 'optional' if it's not required server-side.");
    const std::vector<ZNFile> files = co_await upload.loadFiles();
    Check(upload, files);
    // Set only now, since the first request had to say that no files came with it. All copies of
    // the upload share this record.
    As<UploadRequest>(upload.requestType, upload.request).uploaded = true;
    co_return co_await Post(listener, upload, url, files);
}

}  // namespace

Promise<Upload::Response> Upload::Send(Component& listener, Upload upload) {
    const Engine::Deferred<Response> deferred;
    // Must be posted before the upload is moved into the callback below.
    const auto first = Post(listener, upload, upload.servletPath, {});
    first.Fail([deferred](const Engine::Failure& failure) { deferred.Reject(failure); });
    first.Done(listener, [&listener, upload = std::move(upload), deferred](const Response& answer) {
        if (upload.handleResponse(answer.get()))
            SendFiles(listener, upload, As<UploadResponse>(upload.responseType, answer).uploadUrl)
                .Settle(deferred);
    });
    return deferred.promise();
}

}  // namespace ZarvoNet
