/*
 * Loads content from the assets folder and keeps it in `loaded`, so that later requests for a path
 * get the same object. LoadObject looks there first, then in the table the path may belong to, and
 * else reads the file: by the loader of its kind, or as a table, a typed asset or a template.
 * Typed assets and templates enter the map before their members are read, so that references can
 * form circles, and a Loading takes them out again if reading fails. Assets made at run time are
 * owned by a list of their own. Scenes are built from the same folder, through a builder
 * registered at start-up.
 */
#include "platform/content/Assets.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "platform/content/AssetPaths.h"
#include "platform/content/ContentFile.h"
#include "platform/content/TemplateReader.h"
#include "platform/data/Describe.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneTree.h"
#include "platform/system/Build.h"
#include "platform/system/Files.h"

namespace ombrik {

DESCRIBE(Asset)

namespace {

namespace files = std::filesystem;

// A kind of asset with files of its own. Paths without such a kind lead to ".json" files directly
// below the assets folder.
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
    // LoadObject hands out this root, not the Template around it.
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
    // Made on first use, so that a Kind constructed during the static initialisation of another
    // source file finds the list ready.
    static std::vector<FileKind> kinds;
    return kinds;
}

// Loaded assets and templates by path, those of kinds with their own files by kind and path. Nothing frees
// them when the program exits: the lists that their components belong to may be gone by then.
auto& loaded = *new std::map<std::string, std::unique_ptr<Asset>, std::less<>>;
std::vector<std::string> loadedKeys;  // in the order of their loading
auto& madeAtRunTime = *new std::vector<std::unique_ptr<Asset>>;

// If an asset can't be loaded, everything that was loaded because of it is removed, since it may refer to the
// incomplete asset.
class Loading {
public:
    // Undoes nested loads too, even those that were done: if `_first` is 5 and the keys 5, 6 and 7
    // were added since, all three go, the newest first.
    ~Loading() {
        if (_isDone) return;
        while (loadedKeys.size() > _first) {
            loaded.erase(loadedKeys.back());
            loadedKeys.pop_back();
        }
    }
    void Done() { _isDone = true; }

    template <class T>
    static T& Enter(const std::string& key, std::unique_ptr<T> asset) {
        // The reference stays valid after the move below, which passes on the ownership but leaves
        // the asset where it is.
        T& entered = *asset;
        if (!loaded.try_emplace(key, std::move(asset)).second)
            throw JsonError("there is already an asset \"" + key + "\"");
        loadedKeys.push_back(key);
        return entered;
    }

private:
    const std::size_t _first = loadedKeys.size();
    bool _isDone = false;
};

const FileKind* FindKind(std::string_view kind) {
    for (const FileKind& each : FileKinds()) {
        if (each.Kind == kind) return &each;
    }
    return nullptr;
}

std::string FileOf(std::string_view path, const FileKind* kind) {
    // With the folder "f" and the extension ".x", the path "a/b" gives "f/a/b.x"; without a kind
    // it gives "a/b.json".
    return kind ? kind->Folder + "/" + std::string(path) + kind->Extension : std::string(path) + ".json";
}

// The file with many assets that could contain this one: "items/Gears" for "items/Gears/Caveman".
std::string TableOf(std::string_view path) {
    const auto slash = path.rfind('/');
    return slash == std::string_view::npos ? std::string() : std::string(path.substr(0, slash));
}

// `all` lists the assets of the file in which it could have been.
[[noreturn]] void FailMissing(std::string_view path, std::string_view kindName,
                              std::vector<std::string> all) {
    const FileKind* kind = FindKind(kindName);
    const std::string ending = kind ? kind->Extension : ".json";
    const files::path top = Assets::Folder() + "/" + (kind ? kind->Folder : "");
    if (files::is_directory(top)) {
        for (const auto& entry : files::recursive_directory_iterator(top)) {
            std::string name = files::relative(entry.path(), top).generic_string();
            // The names are cut to the form in which paths are written, without top folder and
            // extension, so that a suggestion can be used as it stands.
            if (name.ends_with(ending)) all.push_back(name.substr(0, name.size() - ending.size()));
        }
    }

    // A slip in the name, or the right name in another folder.
    std::vector<std::string> neighbours;
    std::string suggestion;
    // Without a slash, rfind gives npos, and npos + 1 wraps around to 0, so the whole path is
    // taken as the name. The same idiom is used for the other names here.
    const std::string folder = TableOf(path), name(path.substr(path.rfind('/') + 1));
    for (const std::string& each : all) {
        if (TableOf(each) == folder) neighbours.push_back(each.substr(each.rfind('/') + 1));
        // The same name in another folder is preferred to a similar name in this one. If several
        // folders have it, the last one found is suggested.
        if (each.substr(each.rfind('/') + 1) == name) suggestion = "; did you mean \"" + each + "\"?";
    }
    if (suggestion.empty()) suggestion = DidYouMean(name, neighbours);
    const std::string kindText(kindName.empty()            ? "asset"
                               : kindName == "SceneObject" ? "template"
                                                           : kindName);
    throw NotFoundError("there is no " + kindText + " \"" + std::string(path) + "\"" + suggestion);
}

class PathReferences : public ReferenceResolver {
public:
    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override {
        if (!json.IsString()) reader.Fail("expected the path of a " + std::string(type.TargetName()));
        return TemplateReader::ResolveAsset(json.AsString(), type, reader);
    }
};

// References among assets: paths, or templates written out.
class AssetReferences : public PathReferences {
public:
    explicit AssetReferences(std::string owner) : _owner(std::move(owner)) {}
    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override {
        return json.IsObject() ? ResolveWritten(json, type, reader)
                               : PathReferences::Resolve(json, type, reader);
    }

private:
    // A template that the asset itself holds.
    Object* ResolveWritten(const Json& json, const ReferenceType& type, JsonReader& reader) {
        // Numbers the written templates of one owner: the first in "items/Coin" gets the key
        // "items/Coin#1", the next "items/Coin#2". Thus each has its own entry in `loaded`.
        const std::string path = _owner + "#" + std::to_string(++_count);
        // Leaves the map together with its owner if the load around it fails.
        Template& tree = Loading::Enter(path, std::make_unique<Template>());
        try {
            TemplateReader().Read(json, _owner.substr(_owner.rfind('/') + 1), tree.Root);
        } catch (const ContentError&) {
            throw;
        } catch (const Error& error) {
            reader.Fail(error.what());
        }
        return TemplateReader::ResolveAsset(path, type, reader);
    }

    std::string _owner;
    int _count = 0;
};

}  // namespace

std::string Asset::Name() const {
    // The last part of the path: "items/Coin" gives "Coin". One without a path goes by the name of
    // its class.
    return _path.empty() ? GetType().Name() : _path.substr(_path.rfind('/') + 1);
}

Assets::Kind::Kind(std::string_view kind, std::string_view folder, std::string_view extension,
                   Loader loader) {
    FileKinds().push_back(
        {std::string(kind), std::string(folder), std::string(extension), std::move(loader)});
}

// Makes an asset known before its members are read, since they may lead back to it.
Asset& Assets::Enter(std::string path, const Json& json) {
    const Json* jsonName = json.Find("type");
    const std::string name = jsonName && jsonName->IsString() ? jsonName->AsString() : std::string();
    const Type* type = Type::Find(name);
    // A missing "type", or one that isn't a string, has become an empty name by now and gets the
    // same error as an unknown class.
    if (!type || !type->Is(Asset::StaticType()) || !type->CanCreate()) {
        std::vector<std::string> names;
        for (const Type* each : Type::DerivedFrom(Asset::StaticType())) names.push_back(each->Name());
        throw JsonError("type: \"" + name + "\" is no class of assets" + DidYouMean(name, names));
    }
    // The test above has made sure that the object is an Asset, so the cast succeeds.
    std::unique_ptr<Asset> asset(&dynamic_cast<Asset&>(*type->Create().release()));
    asset->_path = path;
    return Loading::Enter(path, std::move(asset));
}

void Assets::Fill(Asset& asset, const Json& json, std::string_view place) {
    // Takes the path of the asset, from which the keys of the templates written inside it are
    // formed.
    AssetReferences references(asset.Path());
    JsonReader reader({.RefuseUnknown = true, .Authored = true, .TypeKey = "type", .References = &references},
                      place);
    reader.Read(asset, json);
    try {
        // The asset's own members are complete here. In a circle of references, though, an asset
        // it refers to may still be waiting for its values.
        asset.OnLoaded();
    } catch (const ContentError&) {
        throw;
    } catch (const Error& error) {
        // The place is empty for a file with a single asset, where LoadObject adds the file's
        // name. For a row of a table it is the row's name, which would otherwise be missing from
        // the message.
        if (place.empty()) throw;
        throw JsonError(std::string(place) + ": " + error.what());
    }
}

// Values beside "assets" apply to all assets of the file.
Ref<Object> Assets::ReadTable(const std::string& path, const Json& json, const Json::Members& rows) {
    AssetTable& table = Loading::Enter(path, std::make_unique<AssetTable>());
    table._path = path;
    // Two passes: every row is entered before the first is filled, so rows can refer to each other
    // in any order.
    std::vector<std::pair<Asset*, Json>> toFill;
    for (const auto& [name, row] : rows) {
        try {
            Json whole;
            for (const auto& [member, value] : json.AsObject()) {
                if (member != "assets") whole.Set(member, value);
            }
            // Set after the shared values, so the row's own win: with "price": 5 beside "assets"
            // and "price": 8 in the row, the asset gets 8.
            for (const auto& [member, value] : row.AsObject()) whole.Set(member, value);
            table.Rows.push_back(path + "/" + name);
            // std::move is only a cast here; the values are moved inside emplace_back, after Enter
            // has read them.
            toFill.emplace_back(&Enter(table.Rows.back(), whole), std::move(whole));
        } catch (const Error& error) {
            throw JsonError(name + ": " + error.what());
        }
    }
    // The qualified call takes the name from the path even if the class overrides Name().
    for (const auto& [asset, whole] : toFill) Fill(*asset, whole, asset->Asset::Name());
    return &table;
}

std::vector<std::string> Assets::RowsOf(const std::string& path) {
    // Looks only at what is loaded already and reads no file. A path that is no table gives an
    // empty list.
    const auto found = loaded.find(path);
    const auto* table = found == loaded.end() ? nullptr : dynamic_cast<AssetTable*>(found->second.get());
    return table ? table->Rows : std::vector<std::string>();
}

Ref<Object> Assets::LoadObject(std::string_view path, std::string_view kindName) {
    const FileKind* kind = FindKind(kindName);
    // The kind in front lets a file of that kind and a ".json" asset have the same path without
    // sharing an entry.
    const std::string key = kind ? kind->Kind + ":" + std::string(path) : std::string(path);
    const auto objectOf = [](Asset& asset) -> Ref<Object> {
        if (auto* tree = dynamic_cast<Template*>(&asset)) return tree->Root.get();
        return &asset;
    };
    if (const auto found = loaded.find(key); found != loaded.end()) return objectOf(*found->second);

    const std::string file = FileOf(path, kind);
    const std::string table = kind ? std::string() : TableOf(path);
    // An asset's own file goes before a row in a table. For "items/Gears/Caveman" without a file,
    // items/Gears.json is loaded, which enters all its rows. If that table is loaded already, the
    // search above would have found the row, so it isn't read again.
    if (!table.empty() && !files::exists(Folder() + "/" + file) && !loaded.contains(table) &&
        files::exists(Folder() + "/" + table + ".json")) {
        LoadObject(table, {});
        if (const auto found = loaded.find(key); found != loaded.end()) return objectOf(*found->second);
    }

    if (!files::is_regular_file(Folder() + "/" + file)) FailMissing(path, kindName, RowsOf(table));
    // From here to Done(), an exception removes all that this load has entered, including what it
    // caused to be loaded.
    Loading loading;
    Ref<Object> object;
    try {
        // Files of a registered kind needn't be JSON; their loader gets the file's path and reads
        // it itself.
        const Json json = kind ? Json() : ReadContentFile(file);
        if (kind) {
            Asset& asset = Loading::Enter(key, kind->Load(Folder() + "/" + file));
            asset._path = path;
            object = &asset;
        } else if (const Json* rows = json.Find("assets")) {
            object = ReadTable(key, json, rows->AsObject());
        } else if (json.Find("type")) {
            Asset& asset = Enter(key, json);
            object = &asset;
            // Comes after Enter, so a reference that leads back to this path finds the asset in
            // `loaded` instead of starting a second load.
            Fill(asset, json, {});
        } else {
            Template& tree = Loading::Enter(key, std::make_unique<Template>());
            tree._path = path;
            TemplateReader().Read(json, tree.Name(), tree.Root);
            object = tree.Root.get();
        }
    } catch (const ContentError&) {
        // Already names the file at fault, such as one that this asset refers to, so it isn't
        // wrapped in the name of this file as well.
        throw;
    } catch (const std::exception& error) {
        throw ContentError("assets/" + file + ": " + error.what());
    }
    loading.Done();
    return object;
}

Ref<Object> Assets::Find(std::string_view path, std::string_view kind, bool (*accepts)(Object*)) {
    const Ref<Object> loaded = LoadObject(path, kind);
    if (accepts(loaded.Get())) return loaded;
    // For a template, the components of its root are tried in their order. Objects below the root
    // aren't searched.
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
    // Whether a table has the row is only known once it is loaded, so an error in the table is
    // thrown from here rather than answered with false.
    LoadObject(table, {});
    return loaded.contains(path);
}

std::vector<std::string> Assets::List(std::string_view folder) {
    std::vector<std::string> paths;
    const files::path top = Folder();
    // Goes by files: the rows of a table aren't listed, only the table's own path.
    if (files::is_regular_file(top / FileOf(folder, nullptr))) paths.emplace_back(folder);  // a table
    if (!files::is_directory(top / folder)) return paths;
    for (const auto& entry : files::recursive_directory_iterator(top / folder)) {
        if (entry.path().extension() != ".json") continue;
        paths.push_back(entry.path().lexically_relative(top).replace_extension().generic_string());
    }
    // Directory iterators give no particular order; sorting makes the result the same on each run.
    std::ranges::sort(paths);
    return paths;
}

Ref<Asset> Assets::Adopt(std::unique_ptr<Described> asset) {
    // This list owns the asset until Destroy or Reset; callers get only a reference.
    madeAtRunTime.emplace_back(&dynamic_cast<Asset&>(*asset.release()));
    return madeAtRunTime.back().get();
}

Ref<Asset> Assets::CloneAsset(const Asset& source) {
    // Whatever an asset refers to stays shared.
    class Shared : public ReferenceMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    const Ref<Asset> copy = Adopt(valueTypes::CopyPolymorphic(source, Shared()));
    // The copy hasn't gone through Fill, so what its class prepares after reading has to be
    // started here.
    copy->OnLoaded();
    return copy;
}

void Assets::Destroy(const Ref<Asset>& asset) {
    const auto found =
        std::ranges::find_if(madeAtRunTime, [&](const auto& each) { return asset == each.get(); });
    // Assets loaded from files aren't in this list, so for them the call changes nothing.
    if (found == madeAtRunTime.end()) return;
    SceneTree::Bury(std::unique_ptr<Object>(std::move(*found)));  // its own code may be running
    // The pointer was moved out above, so this removes an empty entry and destroys no asset.
    madeAtRunTime.erase(found);
}

ReferenceResolver& AssetPaths::Resolver() {
    // The plain form without an owner: in records a reference has to be a path, and a template
    // written out is an error.
    static PathReferences references;
    return references;
}

Json AssetPaths::Of(const Object& asset) {
    const auto* found = dynamic_cast<const Asset*>(&asset);
    return found && !found->Path().empty() ? Json(found->Path()) : Json();
}

std::string Assets::Folder() { return build::AssetsFolder(); }

std::string Assets::ReadText(std::string_view file) {
    if (auto text = Files::Read(files::path(Folder()) / file)) return *std::move(text);
    throw NotFoundError("assets/" + std::string(file) + " does not exist.");
}

void Assets::Reset() {
    loaded.clear();
    loadedKeys.clear();
    madeAtRunTime.clear();
}

static const ResetHook reset([] { Assets::Reset(); });

// Scenes are built from content.
static const bool BuildsScenes = [] {
    Scenes::SetBuilder([](Scene& scene) {
        const std::string path = "scenes/" + scene.Name();
        if (!Assets::Exists(path)) FailMissing(path, "scene", {});
        try {
            // Read anew for each scene that is built, since a scene isn't entered in `loaded`.
            const Json json = ReadContentFile(path + ".json");
            TemplateReader::ReadScene(json, scene);
        } catch (const ContentError&) {
            throw;
        } catch (const std::exception& error) {
            throw ContentError("assets/" + path + ".json: " + error.what());
        }
    });
    return true;
}();

}  // namespace ombrik
