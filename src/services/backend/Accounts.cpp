/*
 * Decides which player a user name with password, or an identity of a sign-in service, stands for.
 * The account table holds names, salts and password hashes; the identity table maps a service and
 * an external id to a player. Register and Connect create a player when they meet somebody new,
 * through NewPlayer. Expected refusals are returned as a Refusal, while a failing hash throws.
 */
#include "services/backend/Accounts.h"

#include <openssl/evp.h>

#include "backend/request/Contract.h"
#include "engine/data/Digest.h"
#include "services/backend/Player.h"

using namespace engine;

namespace host {

namespace {

bool Fits(const std::string& detail) { return !detail.empty() && detail.size() <= LongestId; }

// The salt goes in as its hex text, not as the bytes behind it. Changing that, the rounds or the
// digest would make the stored hashes match no password any more.
std::string HashPassword(const std::string& password, const std::string& salt) {
    uint8_t hash[32];
    if (!PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const uint8_t*>(salt.data()),
                           int(salt.size()), 20'000, EVP_sha256(), sizeof hash, hash))
        throw std::runtime_error("no password hash");
    return Hex({reinterpret_cast<const char*>(hash), sizeof hash});
}

// Expects the columns in the order that FindAccount selects: player, salt, hash.
bool IsPasswordOf(const Store::Row& account, const std::string& password) {
    return HashPassword(password, account.Text(1)) == account.Text(2);
}

std::optional<Store::Row> FindAccount(World& world, const std::string& userName) {
    return world.Database.First("SELECT player, salt, password_hash FROM account WHERE user_name = ?", userName);
}

std::string NewSalt() {
    std::vector<uint8_t> bytes = SecureRandomBytes(16);
    return Hex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

// A player without user name so far.
std::string NewPlayer(World& world) {
    std::string id = NewIdentifier();
    // The empty hash fits no password, since HashPassword gives 64 hex digits. The account can be
    // entered by password only after SetDetails.
    world.Database.Run("INSERT INTO account (player, salt, password_hash) VALUES (?, '', '')", id);
    Player::Create(world, id).Save();
    return id;
}

AccountAnswer SetDetails(World& world, const std::string& player, const std::string& userName,
                         const std::string& password) {
    if (!Fits(userName) || !Fits(password)) return Refusal{"user name and password need 1 to 64 characters"};
    auto taken = FindAccount(world, userName);
    // A name that already belongs to this player is accepted, so the password can change while the
    // name stays. A new salt is drawn either way.
    if (taken && taken->Text(0) != player) return Refusal{"user name taken"};
    std::string salt = NewSalt();
    world.Database.Run("UPDATE account SET user_name = ?, salt = ?, password_hash = ? WHERE player = ?", userName, salt,
                       HashPassword(password, salt), player);
    return player;
}

}  // namespace

AccountAnswer Register(World& world, const JsonTree& data) {
    std::string userName = Json::Text(data, "userName"), password = Json::Text(data, "password");
    // Clients register again after a lost reply and after a lost database.
    if (auto account = FindAccount(world, userName)) {
        if (!IsPasswordOf(*account, password)) return Refusal{"user name taken"};
        return account->Text(0);
    }
    // SetDetails checks this too, but NewPlayer runs before it; without the check here a refused
    // registration would leave a nameless player behind.
    if (!Fits(userName) || !Fits(password)) return Refusal{"user name and password need 1 to 64 characters"};
    return SetDetails(world, NewPlayer(world), userName, password);
}

AccountAnswer Authenticate(World& world, const JsonTree& data) {
    auto account = FindAccount(world, Json::Text(data, "userName"));
    // An unknown name has its own text from the contract, so a client can tell it from a wrong
    // password.
    if (!account) return Refusal{std::string(Backend::UnknownUserName)};
    if (!IsPasswordOf(*account, Json::Text(data, "password"))) return Refusal{"wrong password"};
    return account->Text(0);
}

AccountAnswer ChangeDetails(World& world, const std::string& player, const JsonTree& data) {
    return SetDetails(world, player, Json::Text(data, "userName"), Json::Text(data, "newPassword"));
}

// Signs in with an identity of a service, or links it to the player signed in when
// "doNotCreateNewPlayer" is set. A known identity leads to its owner; an unknown one is linked to
// the current player or starts a new one.
AccountAnswer Connect(World& world, const std::string& player, BackendRequest::Kind kind, const JsonTree& data) {
    using Kind = BackendRequest::Kind;
    // Any kind but the first two falls to the last branch, here and for the proof, so a further
    // kind needs a branch in both.
    const char* service = kind == Kind::ConnectGooglePlay ? "GP" : kind == Kind::ConnectGameCenter ? "GC" : "FB";
    const char* proof = kind == Kind::ConnectGooglePlay   ? "code"
                        : kind == Kind::ConnectGameCenter ? "externalPlayerId"
                                                          : "accessToken";
    std::string externalId = Json::Text(data, proof);
    if (!Fits(externalId)) return Refusal{"no identity"};

    auto known =
        world.Database.First("SELECT player FROM identity WHERE service = ? AND external_id = ?", service, externalId);
    bool isLink = Json::Flag(data, "doNotCreateNewPlayer");
    if (known) {
        // Suppose A is signed in and the identity belongs to B. Linking is refused, while a plain
        // sign-in answers with B. Linking what A already owns just answers A again.
        if (isLink && !player.empty() && known->Text(0) != player)
            return Refusal{std::string(Backend::IdentityOfAnotherPlayer)};
        return known->Text(0);
    }
    if (isLink && player.empty()) return Refusal{std::string(Backend::IdentityOfNobody)};

    std::string owner = isLink ? player : NewPlayer(world);
    std::optional<Player> record = Player::Load(world, owner);
    if (!record) return Refusal{"no such player"};
    // A player has at most one identity for each service; a second one is refused, not swapped in.
    if (record->Record.ExternalIDs.contains(service)) return Refusal{"linked to another account of this service"};
    // The link is stored twice: in the player's record, which the check above reads, and in the
    // identity table, by which the next sign-in finds the owner. Both have to be written together.
    record->Record.ExternalIDs[service] = externalId;
    record->Save();
    world.Database.Run("INSERT INTO identity VALUES (?, ?, ?)", service, externalId, owner);
    return owner;
}

JsonTree PlatformFriends(World& world, const std::string& player) {
    JsonTree friends = JsonTree::array();
    // The inner query gives the player's own services, the middle one everybody linked to one of
    // them. A player without links gets an empty array, and more than 200 are cut off.
    for (const Store::Row& row : world.Database.Select(R"(SELECT id, name FROM player WHERE id <> ?1 AND id IN
            (SELECT player FROM identity WHERE service IN (SELECT service FROM identity WHERE player = ?1)) LIMIT 200)",
                                                       player))
        friends.push_back({{"id", row.Text(0)}, {"displayName", row.Text(1)}});
    return friends;
}

}  // namespace host
