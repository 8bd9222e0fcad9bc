#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/core/TypeName.h"
#include "platform/data/Json.h"
#include "platform/data/Type.h"

namespace ombrik {

class ReferenceType;
class SceneObject;

// Finds authored content by its path below the assets folder, without extension: "items/Coin". What kind of
// file it is shows in the file: {"type": "CurrencySO", ...} is an asset, {"scene": [...]} a scene, anything
// else a template, that is an object tree to make copies of. See CONTRIBUTING.md for the format.
//
// Assets may refer to each other in circles. Errors name the file and the place in it.
class Assets {
public:
    // T is an asset class, SceneObject for a template, or a component class or interface of the template's
    // root. Raises a NotFoundError when there is no such file, a JsonError when it is wrong.
    template <class T>
    static Ref<T> Load(std::string_view path) {
        const Ref<T> found = Find<T>(path);
        if (!found) FailToFind(path, ShortName<T>());
        return found;
    }
    // The same, but null for a missing file or one of another kind, and at least one frame later.
    template <class T>
    static Task<Ref<T>> LoadAsync(std::string path) {
        co_await tasks::NextFrame();
        if (!Exists(path, ShortName<T>())) co_return Ref<T>();
        co_return Find<T>(path);
    }
    // All that fit that class in a folder and below it, by path. Files of other kinds are passed over.
    template <class T>
    static std::vector<Ref<T>> LoadAll(std::string_view folder) {
        std::vector<Ref<T>> all;
        for (const std::string& path : List(folder)) {
            if (const auto asset = Find<T>(path)) all.push_back(asset);
            for (const std::string& row : RowsOf(path)) {
                if (const auto asset = Find<T>(row)) all.push_back(asset);
            }
        }
        return all;
    }
    static bool Exists(std::string_view path, std::string_view kind = {});
    // Paths of all content files in a folder and below it, in order.
    static std::vector<std::string> List(std::string_view folder);

    // Assets made at run time live until they are destroyed.
    template <class T>
    static Ref<T> Create() {
        return Adopt(T::StaticType().Create()).template As<T>();
    }
    template <class T>
    static Ref<T> Clone(const Ref<T>& source) {
        return CloneAsset(*source).template As<T>();
    }
    static void Destroy(const Ref<Asset>& asset);

    // Whole files, for those who have a format of their own.
    static std::string Folder();
    static std::string ReadText(std::string_view file);  // with extension; raises a NotFoundError

    // Says how assets that are no JSON are made, as a static object of the source file of their class: `kind`
    // is the class, `folder` is where its files lie, `extension` what their names end in.
    class Kind {
    public:
        using Loader = std::function<std::unique_ptr<Asset>(const std::string& file)>;
        Kind(std::string_view kind, std::string_view folder, std::string_view extension, Loader loader);
    };

    static Ref<Object> LoadObject(std::string_view path, std::string_view kind);
    // Forgets everything loaded: the next load reads the files again.
    static void Reset();

private:
    // Null for a file of another kind.
    template <class T>
    static Ref<T> Find(std::string_view path) {
        const auto accepts = [](Object* object) { return dynamic_cast<T*>(object) != nullptr; };
        return Find(path, ShortName<T>(), accepts).template As<T>();
    }
    static Ref<Object> Find(std::string_view path, std::string_view kind, bool (*accepts)(Object*));
    static Asset& Enter(std::string path, const Json& json);
    static void Fill(Asset& asset, const Json& json, std::string_view place);
    static Ref<Object> ReadTable(const std::string& path, const Json& json,
                                 const std::vector<std::pair<std::string, Json>>& rows);
    static std::vector<std::string> RowsOf(const std::string& path);
    [[noreturn]] static void FailToFind(std::string_view path, std::string_view kind);
    static Ref<Asset> Adopt(std::unique_ptr<Described> asset);
    static Ref<Asset> CloneAsset(const Asset& source);
};

}  // namespace ombrik
