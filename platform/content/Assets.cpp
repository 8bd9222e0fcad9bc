#include "platform/content/Assets.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "platform/content/TemplateReader.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneTree.h"
#include "platform/system/Build.h"

namespace ombrik {

DESCRIBE(Asset)

namespace {

namespace files = std::filesystem;

struct FileKind {
    std::string Kind;
    std::string Folder;
    std::string Extension;
    Assets::Kind::Loader Load;
};

// An object tree that copies are made of. It belongs to no scene, so nothing in it ever runs.
class Template : public Asset {
    DESCRIBED_CLASS(Template, Asset)
public:
    std::unique_ptr<SceneObject> Root;
};
DESCRIBE(Template)

// A file with many small assets, one a line.
class AssetTable : public Asset {
    DESCRIBED_CLASS(AssetTable, Asset)
public:
    std::vector<std::string> Rows;  // their paths
};
DESCRIBE(AssetTable)

std::vector<FileKind>& FileKinds() {
    static std::vector<FileKind> kinds;
    return kinds;
}

// Loaded assets and templates by path, those of kinds with their own files by kind and path.
std::map<std::string, std::unique_ptr<Asset>, std::less<>> loaded;
std::vector<std::unique_ptr<Asset>> madeAtRunTime;

const FileKind* FindKind(std::string_view kind) {
    for (const FileKind& each : FileKinds()) {
        if (each.Kind == kind) return &each;
    }
    return nullptr;
}

std::string FileOf(std::string_view path, const FileKind* kind) {
    return kind ? kind->Folder + "/" + std::string(path) + kind->Extension : std::string(path) + ".json";
}

Json ReadContent(const std::string& file) {
    try {
        return Json::Parse(Assets::ReadText(file), {.AllowComments = true});
    } catch (const JsonError& error) {
        throw JsonError("assets/" + file + ": " + error.what());
    }
}

// The table that this would be a row of: "items/Gears" for "items/Gears/Caveman".
std::string TableOf(std::string_view path) {
    const auto slash = path.rfind('/');
    return slash == std::string_view::npos ? std::string() : std::string(path.substr(0, slash));
}

// References among assets: texts are paths.
class AssetReferences : public ReferenceResolver {
public:
    explicit AssetReferences(std::string owner) : _owner(std::move(owner)) {}
    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override {
        if (json.IsObject()) return ResolveWritten(json, type, reader);
        if (!json.IsString()) reader.Fail("expected the path of a " + std::string(type.TargetName()));
        return TemplateReader::ResolveAsset(json.AsString(), type, reader);
    }

private:
    // A template that the asset itself holds.
    Object* ResolveWritten(const Json& json, const ReferenceType& type, JsonReader& reader) {
        auto owned = std::make_unique<Template>();
        Template& tree = *owned;
        const std::string path = _owner + "#" + std::to_string(++_count);
        loaded.insert_or_assign(path, std::move(owned));
        try {
            TemplateReader().Read(json, _owner.substr(_owner.rfind('/') + 1), tree.Root);
        } catch (const Error& error) {
            loaded.erase(path);
            reader.Fail(error.what());
        }
        return TemplateReader::ResolveAsset(path, type, reader);
    }
    std::string _owner;
    int _count = 0;
};

}  // namespace

std::string Asset::Name() const {
    return _path.empty() ? GetType().Name() : _path.substr(_path.rfind('/') + 1);
}

Assets::Kind::Kind(std::string_view kind, std::string_view folder, std::string_view extension,
                   Loader loader) {
    FileKinds().push_back(
        {std::string(kind), std::string(folder), std::string(extension), std::move(loader)});
}

// Makes an asset known before its members are read, since they may lead back to it.
Asset& Assets::Enter(std::string path, const Json& json) {
    const Json* name = json.Find("type");
    const Type* type = name && name->IsString() ? Type::Find(name->AsString()) : nullptr;
    if (!type || !type->Is(Asset::StaticType()))
        throw JsonError("type: " + (name ? name->ToText() : "none") + " is no class of assets");
    auto& asset = dynamic_cast<Asset&>(*type->Create().release());
    asset._path = path;
    loaded.emplace(std::move(path), &asset);
    return asset;
}

void Assets::Fill(Asset& asset, const Json& json, std::string_view place) {
    AssetReferences references(asset.Path());
    JsonReader reader(
        {.IgnoreCase = true, .RefuseUnknown = true, .TypeKey = "type", .References = &references}, place);
    reader.Read(asset, json);
    asset.OnLoaded();
}

// What stands beside "assets" holds for all of them.
Ref<Object> Assets::ReadTable(const std::string& path, const Json& json, const Json::Members& rows) {
    auto owned = std::make_unique<AssetTable>();
    owned->_path = path;
    AssetTable& table = *owned;
    loaded.emplace(path, std::move(owned));
    std::vector<std::pair<Asset*, Json>> toFill;
    try {
        for (const auto& [name, row] : rows) {
            Json whole;
            for (const auto& [member, value] : json.AsObject()) {
                if (member != "assets") whole.Set(member, value);
            }
            for (const auto& [member, value] : row.AsObject()) whole.Set(member, value);
            table.Rows.push_back(path + "/" + name);
            toFill.emplace_back(&Enter(table.Rows.back(), whole), std::move(whole));
        }
        for (const auto& [asset, whole] : toFill) Fill(*asset, whole, asset->Asset::Name());
    } catch (...) {
        for (const std::string& row : std::vector(table.Rows)) loaded.erase(row);
        throw;
    }
    return &table;
}

std::vector<std::string> Assets::RowsOf(const std::string& path) {
    const auto found = loaded.find(path);
    const auto* table = found == loaded.end() ? nullptr : dynamic_cast<AssetTable*>(found->second.get());
    return table ? table->Rows : std::vector<std::string>();
}

Ref<Object> Assets::LoadObject(std::string_view path, std::string_view kindName) {
    const FileKind* kind = FindKind(kindName);
    const std::string key = kind ? kind->Kind + ":" + std::string(path) : std::string(path);
    const auto objectOf = [](Asset& asset) -> Ref<Object> {
        if (auto* tree = dynamic_cast<Template*>(&asset)) return tree->Root.get();
        return &asset;
    };
    if (const auto found = loaded.find(key); found != loaded.end()) return objectOf(*found->second);

    const std::string table = kind ? std::string() : TableOf(path);
    if (!table.empty() && !files::exists(Folder() + "/" + FileOf(path, kind)) && !loaded.contains(table) &&
        files::exists(Folder() + "/" + table + ".json")) {
        LoadObject(table, {});
        if (const auto found = loaded.find(key); found != loaded.end()) return objectOf(*found->second);
    }

    const std::string file = FileOf(path, kind);
    if (kind) {
        if (!Exists(path, kindName)) throw NotFoundError("assets/" + file + " does not exist.");
        auto asset = kind->Load(Folder() + "/" + file);
        asset->_path = path;
        return loaded.emplace(key, std::move(asset)).first->second.get();
    }

    const Json json = ReadContent(file);
    const auto fail = [&](const std::exception& error) -> JsonError {
        loaded.erase(key);
        return JsonError("assets/" + file + ": " + error.what());
    };
    if (const Json* rows = json.Find("assets")) {
        try {
            return ReadTable(std::string(path), json, rows->AsObject());
        } catch (const std::exception& error) {
            throw fail(error);
        }
    }
    if (json.Find("type")) {
        try {
            Asset& asset = Enter(std::string(path), json);
            Fill(asset, json, {});
            return &asset;
        } catch (const std::exception& error) {
            throw fail(error);
        }
    }
    auto owned = std::make_unique<Template>();
    owned->_path = path;
    Template& tree = *owned;
    loaded.emplace(key, std::move(owned));
    try {
        TemplateReader().Read(json, tree.Name(), tree.Root);
    } catch (const std::exception& error) {
        throw fail(error);
    }
    return tree.Root.get();
}

Ref<Object> Assets::Find(std::string_view path, std::string_view kind, bool (*accepts)(Object*)) {
    const Ref<Object> loaded = LoadObject(path, kind);
    if (accepts(loaded.Get())) return loaded;
    if (const auto root = loaded.As<SceneObject>()) {
        for (const auto& component : root->Components()) {
            if (accepts(component.get())) return component.get();
        }
    }
    return nullptr;
}

void Assets::FailToFind(std::string_view path, std::string_view kind) {
    throw NotFoundError("assets/" + std::string(path) + ".json is no " + std::string(kind) + ".");
}

bool Assets::Exists(std::string_view path, std::string_view kind) {
    const FileKind* fileKind = FindKind(kind);
    if (files::is_regular_file(Folder() + "/" + FileOf(path, fileKind))) return true;
    const std::string table = fileKind ? std::string() : TableOf(path);
    if (table.empty() || !files::is_regular_file(Folder() + "/" + table + ".json")) return false;
    LoadObject(table, {});
    return loaded.contains(path);
}

std::vector<std::string> Assets::List(std::string_view folder) {
    std::vector<std::string> paths;
    const files::path top = Folder();
    if (!files::is_directory(top / folder)) return paths;
    for (const auto& entry : files::recursive_directory_iterator(top / folder)) {
        if (entry.path().extension() != ".json") continue;
        paths.push_back(files::relative(entry.path(), top).replace_extension().generic_string());
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

Ref<Asset> Assets::Adopt(std::unique_ptr<Described> asset) {
    madeAtRunTime.emplace_back(&dynamic_cast<Asset&>(*asset.release()));
    return madeAtRunTime.back().get();
}

Ref<Asset> Assets::CloneAsset(const Asset& source) {
    // Whatever an asset refers to stays shared.
    class Shared : public ReferenceMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    return Adopt(valueTypes::CopyPolymorphic(source, Shared()));
}

void Assets::Destroy(const Ref<Asset>& asset) {
    const auto found = std::find_if(madeAtRunTime.begin(), madeAtRunTime.end(),
                                    [&](const auto& each) { return asset == each.get(); });
    if (found == madeAtRunTime.end()) return;
    SceneTree::Bury(std::unique_ptr<Object>(std::move(*found)));  // its own code may be running
    madeAtRunTime.erase(found);
}

std::string Assets::Folder() { return build::AssetsFolder(); }

std::string Assets::ReadText(std::string_view file) {
    std::ifstream stream(Folder() + "/" + std::string(file), std::ios::binary);
    if (!stream) throw NotFoundError("assets/" + std::string(file) + " does not exist.");
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

void Assets::Reset() {
    loaded.clear();
    madeAtRunTime.clear();
}

static const ResetHook reset([] { Assets::Reset(); });

// Scenes are content like any other.
static const bool buildsScenes = [] {
    Scenes::SetBuilder([](Scene& scene) {
        const std::string file = "scenes/" + scene.Name() + ".json";
        try {
            const Json json = ReadContent(file);
            TemplateReader::ReadScene(json, scene);
        } catch (const JsonError& error) {
            const std::string message = error.what();
            throw JsonError(message.starts_with("assets/") ? message : "assets/" + file + ": " + message);
        }
    });
    return true;
}();

}  // namespace ombrik
