/*
 * Tests the records that travel as packed data or lie in files: profiles, game rules, AI players
 * and statistics, and the catalogues of missions and gear. The path is the same for the records:
 * setters change the fields, Write packs them, GetPacked gives the bytes, and Load unpacks them on
 * the other side. The packed form has a size limit, so long texts are shortened on the way.
 * Several tests use global objects, such as the current game and the gear catalogue, and have to
 * fill them first.
 */
#include "net/ai_players.h"
#include "net/game_setup.h"
#include "net/gear_catalog.h"
#include "net/missions.h"
#include "net/net_test.h"
#include "net/player_profile.h"
#include "net/player_stats.h"
#include "net/ports.h"
#include "support/mutation.h"

using RecordTest = NetTest;

static const std::string k_Long(400, 'x');

// What a record is after a journey through a message.
template <class Record> static Record Receive(Record& sent)
{
    // The setters leave the packed bytes alone, so they must be written anew before each journey.
    // This is why the record is not const.
    sent.Write();
    EXPECT_LE(sent.GetPacked().size(), NetPackedData::k_MostWritten);
    Record received;
    EXPECT_TRUE(received.Load(sent.GetPacked()));
    return received;
}

static std::string MakeGearFile(std::initializer_list<u32> values)
{
    // The inner part is built first because its size stands in front of it in the file. Each value
    // becomes an entry of ten bytes, and three values give a count of 3.
    ByteWriter data;
    data.WriteU32(1);
    data.WriteString("skipped");
    data.WriteU32(static_cast<u32>(values.size()));
    for (const u32 value : values) {
        data.WriteU32(6);
        data.WriteU32(value);
        data.WriteU16(0xffff);
    }
    ByteWriter file;
    file.WriteU32(0);
    file.WriteU32(static_cast<u32>(data.GetSize()));
    file.WriteBytes(data.GetBytes());
    return { file.GetBytes().begin(), file.GetBytes().end() };
}

// ---- players --------------------------------------------------------------------------------------------------------

TEST(NetPlayer, BlobKeepsTeamReadinessAndCaptainApart)
{
    veln::PlayerFields block;
    block.id = 7;
    NetPlayer player(block);
    EXPECT_EQ(player.GetBlob().size(), 0u);
    // The captain's mark is kept but does not count while the player has no team. It comes into
    // force with SetTeam below.
    player.SetCaptain(true);
    EXPECT_FALSE(player.IsCaptain()) << "without a team";
    // The team keeps only its low five bits: 33 is 32 + 1, so team 1 remains and the bit above
    // does not spill into the other marks.
    player.SetTeam(33);
    player.SetFlag20(true);
    EXPECT_EQ(player.GetTeam(), 1);
    EXPECT_TRUE(player.IsCaptain() && player.HasFlag20());
    // Of the 20 bytes 16 are kept, and the marks for team, captain and readiness lie outside them.
    player.SetBlobData(std::vector<u8>(20, 9));
    EXPECT_EQ(player.GetBlob().size(), 16u);
    EXPECT_TRUE(player.IsCaptain() && player.HasFlag20());
    EXPECT_EQ(NetPlayer().GetKeyData(), NetKeyData::OfPlayer(k_NoPlayer));
}

TEST_F(RecordTest, ProfilesAreReadBackAsTheyWereWritten)
{
    WriteGameFile("MSTRGEAR.BIN", MakeGearFile({ 300, 400, 500 }));
    // Values belong to entries by their place in the file: Wolf gets 300, Bear 400 and Lynx 500.
    // Index 2 in the profile below is therefore Lynx.
    g_GearCatalog.LoadValues();
    for (const char* name : { "Wolf", "Bear", "Lynx" })
        g_GearCatalog.AddEntry(name);

    NetPlayerProfile profile(MakePlayer(1, "Ana", 2));
    profile.SetGearIndex(2);
    EXPECT_EQ(profile.GetMaxThreat(), 0u);
    profile.SetMaxThreat(1200);
    EXPECT_EQ(profile.GetGearThreat(), 0u);
    profile.SetGearThreat(700);
    ByteWriter file;
    profile.WriteTo(file);
    EXPECT_EQ(file.GetSize(), 55u + 1 + 15);
    profile.SetDescription("drives at night");
    profile.SetVariantName("Lynx A");
    profile.SetInfo("SNOW.TXT");
    // The second record goes straight behind the first one. The texts were set in between, so only
    // the second has them, and reading must stop exactly at the border.
    profile.WriteTo(file);
    // With these two bytes the file is not at its end after two records, yet a third must not be
    // read from them.
    file.WriteU16(0xffff); // left over from a record that was cut

    ByteReader reader(file.GetBytes());
    NetPlayerProfile first, second, third;
    EXPECT_TRUE(first.ReadFrom(reader));
    EXPECT_TRUE(second.ReadFrom(reader));
    EXPECT_FALSE(third.ReadFrom(reader));
    EXPECT_EQ(first.GetDescription(), "");
    EXPECT_EQ(second.GetDescription(), "drives at night");
    EXPECT_EQ(second.GetVariantName(), "Lynx A");
    EXPECT_EQ(second.GetInfo(), "SNOW.TXT");
    EXPECT_EQ(second.GetGearName(), "Lynx");
    EXPECT_EQ(second.GetTeam(), 2);
    EXPECT_EQ(second.GetGearThreat(), 700u);
    EXPECT_EQ(second.GetMaxThreat(), 1200u);

    // An index means nothing without the entry behind it, so it arrives as -1. The gear value
    // travels in the record itself and stays 500.
    g_GearCatalog.DeleteEntries(); // another machine has fewer
    const NetPlayerProfile elsewhere = Receive(profile);
    EXPECT_EQ(elsewhere.GetGearIndex(), -1);
    EXPECT_EQ(elsewhere.GetGearValue(), 500u);
}

TEST_F(RecordTest, TheLongestTextsStillFitIntoAMessage)
{
    NetPlayerProfile profile;
    // The setter cuts the 400 characters to 127. Packing may shorten them further, but only in the
    // copy that is sent.
    profile.SetDescription(k_Long);
    profile.SetVariantName("Lynx A");
    profile.SetInfo(std::string(100, 'i'));
    const NetPlayerProfile received = Receive(profile);
    EXPECT_EQ(received.GetVariantName(), "Lynx A");
    EXPECT_EQ(received.GetInfo(), profile.GetInfo()) << "the description is shortened first";
    EXPECT_EQ(profile.GetDescription().size(), 127u) << "only what travels is shorter";
    // Now two texts are too long at once. The variant name must still get through whole.
    profile.SetInfo(k_Long);
    EXPECT_EQ(Receive(profile).GetVariantName(), "Lynx A");

    nf_GameSetup game;
    game.SetDescription(k_Long);
    game.SetCammoFile(0, k_Long);
    game.SetCammoFile(1, k_Long);
    // Weapons count as valid by default, so reading false on the other side proves that this field
    // was not cut off by the three long texts.
    game.SetValidWeapon(5, false);
    EXPECT_FALSE(Receive(game).GetValidWeapon(5));
}

TEST_F(RecordTest, CutToItsBaseARecordStillTravelsWhole)
{
    NetPlayerProfile profile;
    profile.SetVariantName("Lynx A");
    profile.Write();
    // The copy keeps only the base part of the profile. The packed bytes belong to that part, so
    // the variant name is still in them, provided that Write came before the copy.
    const NetPlayerRecord base = profile;
    NetPlayerProfile received;
    EXPECT_TRUE(received.Load(base.GetPacked()));
    EXPECT_EQ(received.GetVariantName(), "Lynx A");
}

// ---- games ----------------------------------------------------------------------------------------------------------

TEST_F(RecordTest, GamesAreReadBackAsTheyWereWritten)
{
    nf_GameSetup game;
    ByteWriter file;
    game.WriteTo(file);
    EXPECT_EQ(file.GetSize(), 136u);

    game.SetName("Salt");
    // The game type decides about the ready check: type 3 turns it on and type 2 turns it off
    // again.
    game.SetGameType(3);
    EXPECT_TRUE(game.IsReadyCheck());
    game.SetGameType(2);
    EXPECT_FALSE(game.IsReadyCheck());
    game.SetStockVehiclesOnly(true);
    game.SetScoreLimit(1);
    game.SetTimeLimit(2);
    game.SetKillLimit(3);
    game.SetLives(-4);
    game.SetMaxPlayerThreat(5);
    game.SetFriendlyFire(true);
    game.SetVictoryCondition(6);
    game.SetValidWeapon(2, false);
    // The second file is set before the first to show that each keeps its own place whatever the
    // order.
    game.SetCammoFile(1, "SECOND.TXT");
    game.SetCammoFile(0, "FIRST.TXT");
    game.SetMissionCRC(77);
    game.WriteTo(file);

    ByteReader reader(file.GetBytes());
    // One object reads both records. The first is the default game, with ten players and weapon 2
    // valid, and the second must replace all of it.
    nf_GameSetup read;
    EXPECT_TRUE(read.ReadFrom(reader));
    EXPECT_EQ(read.GetMaxPlayers(), 10);
    EXPECT_TRUE(read.GetValidWeapon(2));
    EXPECT_TRUE(read.ReadFrom(reader));
    EXPECT_EQ(read.GetName(), "Salt");
    EXPECT_EQ(read.GetGameType(), 2u);
    EXPECT_TRUE(read.GetStockVehiclesOnly());
    EXPECT_EQ(read.GetScoreLimit(), 1);
    EXPECT_EQ(read.GetTimeLimit(), 2);
    EXPECT_EQ(read.GetKillLimit(), 3);
    EXPECT_EQ(read.GetLives(), -4);
    EXPECT_EQ(read.GetMaxPlayerThreat(), 5);
    EXPECT_TRUE(read.GetFriendlyFire());
    EXPECT_EQ(read.GetVictoryCondition(), 6);
    EXPECT_FALSE(read.GetValidWeapon(2));
    EXPECT_EQ(read.GetCammoFile(0), "FIRST.TXT");
    EXPECT_EQ(read.GetCammoFile(1), "SECOND.TXT");
    EXPECT_EQ(read.GetCammoFile(2), "");
    EXPECT_EQ(read.GetMissionCRC(), 77u);
    EXPECT_FALSE(read.ReadFrom(reader));
}

TEST_F(RecordTest, GuestsTakeOverWhatTheHostTells)
{
    nf_GameSetup hosted;
    hosted.SetName("Salt");
    hosted.SetDescription("at dawn");
    hosted.Write();
    // This message carries only the fixed block, which has the name but not the description. The
    // long text comes with k_Rules, and each message raises its own flag.
    EXPECT_TRUE(g_CurrentGame.OnNetMessage(NetMessage(net_message::k_Description, hosted.GetBlock())));
    EXPECT_EQ(g_CurrentGame.GetName(), "Salt");
    EXPECT_EQ(g_CurrentGame.GetDescription(), "");
    EXPECT_TRUE(g_GameDescKnown && !g_GameRulesKnown);

    // A message of this size is not loaded, so the rules stay unknown until a proper one arrives.
    g_CurrentGame.OnNetMessage(NetMessage(net_message::k_Rules, std::vector<u8>(249, 'x')));
    EXPECT_FALSE(g_GameRulesKnown) << "nobody sends so much";
    g_CurrentGame.OnNetMessage(NetMessage(net_message::k_Rules, hosted.GetPacked()));
    EXPECT_EQ(g_CurrentGame.GetDescription(), "at dawn");
    EXPECT_TRUE(g_GameRulesKnown);
}

TEST(NetCommPort, KeepsWhatFitsIntoItsField)
{
    // The text of 400 characters is cut to 127 and must not run into the port name.
    const NetCommPort port({ 2, "COM2" }, 9600, k_Long);
    EXPECT_EQ(port.GetInitText(), std::string(127, 'x'));
    EXPECT_EQ(port.GetPortName(), "COM2");
    EXPECT_TRUE(NetCommPortList({ "veln/lan.txt" }).IsEmpty());
}

// ---- AI players and statistics --------------------------------------------------------------------------------------

TEST_F(RecordTest, AIPlayersComeChangeAndGo)
{
    NetAIPlayers players;
    NetAIPlayer bot;
    // The key ties the later messages to this player. His name changes below, and still the same
    // entry is found.
    bot.SetKeyData(players.NextKey());
    bot.SetName("Bot");
    bot.SetFlag(3);
    const auto tell = [&](u16 type) {
        bot.Write();
        return players.OnNetMessage(NetMessage(type, bot.GetPacked()));
    };
    EXPECT_TRUE(tell(net_message::k_AIPlayer));
    bot.SetName("Robot");
    EXPECT_TRUE(tell(net_message::k_AIPlayerChanged));
    ASSERT_EQ(players.GetCount(), 1u);
    EXPECT_EQ(players.GetAt(0)->GetName(), "Robot");
    EXPECT_EQ(players.GetAt(0)->GetFlag(), 3);

    // The copy must own its players, as the list it came from loses them in the next lines.
    const NetAIPlayers copy = players; // the game gets one
    EXPECT_TRUE(tell(net_message::k_AIPlayerRemoved));
    // Removing a player who is gone already is no error, and the message is still taken.
    EXPECT_TRUE(tell(net_message::k_AIPlayerRemoved));
    EXPECT_TRUE(players.IsEmpty());
    EXPECT_EQ(copy.GetAt(0)->GetName(), "Robot");
}

TEST_F(RecordTest, StatisticsOutliveThePlayer)
{
    PlayerStatRecord made;
    made.SetPlayerId(513);
    made.SetName("Bo");
    made.SetTeam(1);
    for (i32 number = 1; number <= 10; ++number)
        made.SetCounter(number, 100 * number);
    made.Write();
    EXPECT_EQ(made.GetPacked().size(), 52u);

    NetPlayerStats stats;
    // Not const, because the list may rewrite the message for the listeners behind it: the second
    // report on a known player turns from k_Statistics into k_StatisticsChanged.
    NetMessage news(net_message::k_Statistics, made.GetPacked(), 513);
    EXPECT_TRUE(stats.OnNetMessage(news));
    EXPECT_EQ(news.GetType(), net_message::k_Statistics);
    EXPECT_TRUE(stats.OnNetMessage(news));
    EXPECT_EQ(news.GetType(), net_message::k_StatisticsChanged) << "boxes update his row";

    const NetPlayer player = MakePlayer(513, "Bo");
    // This report is about another session, so it must neither be taken nor cause a message,
    // although the player's id is the same.
    NetMessage elsewhere = MakePlayerDelta(veln::Change::Deleted, player, k_OtherSession, 0);
    EXPECT_FALSE(stats.OnNetMessage(elsewhere));
    EXPECT_TRUE(g_NetMessageQueue.IsEmpty());
    NetMessage left = MakePlayerDelta(veln::Change::Deleted, player);
    // When the player leaves, his entry is not deleted but marked as departed, and the list posts
    // it as a change so that the numbers can still be shown.
    EXPECT_TRUE(stats.OnNetMessage(left));
    ASSERT_EQ(g_NetMessageQueue.GetCount(), 1u);
    const auto told = g_NetMessageQueue.TakeFirst();
    EXPECT_EQ(told->GetType(), net_message::k_StatisticsChanged);

    NetPlayerStat received;
    EXPECT_TRUE(received.Load(told->GetData()));
    EXPECT_TRUE(received.GetDeparted());
    // Load marks the record as one that came from elsewhere.
    EXPECT_FALSE(received.GetMadeHere());
    const PlayerStatRecord shown(received);
    EXPECT_EQ(shown.GetName(), "Bo");
    // The score stands in place 5 and the time in place 10, so the loop below expects 500 and 1000
    // for them.
    const i32 counters[] = { shown.GetCounter1(), shown.GetCounter2(), shown.GetCounter3(), shown.GetCounter4(),
        shown.GetScore(), shown.GetCounter6(), shown.GetCounter7(), shown.GetCounter8(), shown.GetCounter9(),
        shown.GetTimeSeconds() };
    for (i32 number = 1; number <= 10; ++number)
        EXPECT_EQ(counters[number - 1], 100 * number);
}

// ---- from outside ---------------------------------------------------------------------------------------------------

template <class Record> static void LoadDamaged(Record record)
{
    // The name gives the damage some text to hit.
    record.SetName("name");
    record.Write();
    ReadDamaged(record.GetPacked(), [](std::span<const u8> bytes) {
        Record damaged;
        // Load refuses only empty input. Whatever else arrives is read as far as it goes, so a
        // damaged record must still be fit for use.
        EXPECT_EQ(damaged.Load(bytes), !bytes.empty());
        // Packing the result again shows that no damaged length or text can push it past the
        // limit.
        damaged.Write();
        EXPECT_LE(damaged.GetPacked().size(), NetPackedData::k_MostWritten);
    });
}

TEST_F(RecordTest, DamagedRecordsAreHarmless)
{
    LoadDamaged(NetPlayerProfile());
    LoadDamaged(nf_GameSetup());
    LoadDamaged(NetAIPlayer());
    LoadDamaged(PlayerStatRecord());

    ByteWriter file;
    nf_GameSetup().WriteTo(file);
    ReadDamaged(file.GetBytes(), [&](std::span<const u8> bytes) {
        ByteReader reader(bytes);
        nf_GameSetup game;
        const bool isRead = game.ReadFrom(reader);
        // Unlike Load, reading from a file is strict: a record that lacks even one byte is
        // refused. At full length it may be read or not, depending on what was damaged.
        EXPECT_TRUE(!isRead || bytes.size() == file.GetSize());
        EXPECT_LT(game.GetName().size(), 32u);
    });
}

// ---- catalogues -----------------------------------------------------------------------------------------------------

static std::string MakeMission(u32 crc, std::string_view title, std::string_view briefing, u32 flags)
{
    // The file has no offsets, so the fields must be written in exactly this order, with the flags
    // behind the 65 characters of filler.
    ByteWriter file;
    file.WriteU32(crc);
    file.WriteU32(0);
    file.WriteU32(4);
    WriteNetText(file, title);
    WriteNetText(file, briefing);
    file.WriteText(std::string(65, 'x'));
    file.WriteU32(flags);
    return { file.GetBytes().begin(), file.GetBytes().end() };
}

TEST_F(RecordTest, MissionsAreListedByGameType)
{
    // The flags are bits and not game types: B with 0x04 is listed under type 0, D with 0x20 under
    // type 4, and A with 0x05 under both 0 and 1. C has a bit that neither of those lists asks
    // for.
    WriteGameFile("mission\\A.ANN", MakeMission(1, "Salt", "SALT.TXT", 0x05));
    WriteGameFile("mission\\B.ANN", MakeMission(1, "Moon", "MOON.TXT", 0x04));
    WriteGameFile("mission\\C.ANN", MakeMission(3, "Alone", "SALT.TXT", 0x02));
    WriteGameFile("mission\\D.ANN", MakeMission(4, "Thief", "..\\SECRET.TXT", 0x20));
    WriteGameFile("mission\\E.ANN", "short");
    // The briefing points out of the mission folder to a file that does exist, so only the check
    // of the name can keep its text out.
    WriteGameFile("mission\\SALT.TXT", "<space>");
    // The mark counts only in capitals. It is removed from the text together with its line, and
    // the line ends become plain \\n. In SALT.TXT the small letters remain ordinary text.
    WriteGameFile("mission\\MOON.TXT", "<SPACE>\r\nNo air.\r\nBeware!");
    WriteGameFile("SECRET.TXT", "secret");
    LoadNetMissions();

    // A and B share the checksum 1, and the search returns the place of the first within the list
    // for that game type.
    EXPECT_EQ(FindNetMissionByCrc(1, 0), 0) << "the first of two";
    EXPECT_EQ(FindNetMissionByCrc(3, 0), -1);
    EXPECT_EQ(FindNetMissionByCrc(1, 5), -1);
    EXPECT_EQ(GetNetMission(2, 0), nullptr);
    EXPECT_EQ(GetNetMission(-1, 0), nullptr);
    ASSERT_NE(GetNetMission(1, 0), nullptr);
    EXPECT_EQ(GetNetMission(0, 1)->title, "Salt");
    EXPECT_EQ(GetNetMission(0, 1)->briefing, "<space>");
    EXPECT_FALSE(GetNetMission(0, 1)->isSpace);
    EXPECT_TRUE(GetNetMission(1, 0)->isSpace);
    EXPECT_EQ(GetNetMission(1, 0)->briefing, "No air.\nBeware!");
    EXPECT_EQ(GetNetMission(0, 4)->briefing, "") << "from outside its folder";

    nf_GameSetup game;
    game.SetGameType(1);
    game.SetMissionCRC(1);
    EXPECT_EQ(game.GetMissionName(), "A.ANN");
    EXPECT_EQ(game.GetMissionText(), "Salt");
    game.SetGameType(3); // which has none
    game.SetMissionCRC(1);
    EXPECT_EQ(game.GetMissionName(), "");
}

TEST_F(RecordTest, GearValuesGoByPlace)
{
    const std::string file = MakeGearFile({ 300, 400 });
    WriteGameFile("MSTRGEAR.BIN", file);
    g_GearCatalog.LoadValues();
    // The second round must give the same catalogue as the first. Deleting the entries keeps the
    // values that were read, so Bear finds its 400 again without another load.
    for (i32 round = 0; round < 2; ++round) { // again after the editor
        g_GearCatalog.DeleteEntries();
        // A variant goes to the entry that was added last. Here there is none, so it is dropped.
        g_GearCatalog.AddVariant("nobody's", 1);
        // The second Lynx adds no entry and leaves the first as the current one, so three remain
        // and the variants below go to place 2.
        for (const char* name : { "Wolf", "Bear", "Lynx", "Lynx" })
            g_GearCatalog.AddEntry(name);
        g_GearCatalog.AddVariant("A", 1);
        g_GearCatalog.AddVariant("B", 1);
        // A name that is there already gets the new flag instead of a second place: variant 0 then
        // has flag 2, and there is no variant 2.
        g_GearCatalog.AddVariant("A", 2);
    }
    ASSERT_EQ(g_GearCatalog.GetEntries().size(), 3u);
    EXPECT_EQ(g_GearCatalog.FindByValue(400), 1);
    EXPECT_EQ(g_GearCatalog.FindByName("bear"), -1);
    EXPECT_EQ(g_GearCatalog.FindByName("Lynx"), 2);
    EXPECT_EQ(g_GearCatalog.GetEntry(2)->value, 0u) << "the file has no third one";
    EXPECT_EQ(g_GearCatalog.FindVariant(2, "B"), 1);
    EXPECT_EQ(g_GearCatalog.FindVariant(3, "B"), -1);
    EXPECT_EQ(g_GearCatalog.GetEntry(2)->GetVariant(0)->flag, 2);
    EXPECT_EQ(g_GearCatalog.GetEntry(2)->GetVariant(2), nullptr);

    ReadDamaged(file, [&](std::span<const u8> bytes) {
        // Free drops the values as well, so no round can lean on what an earlier one has read. The
        // entry must be added whatever the bytes were.
        g_GearCatalog.Free();
        g_GearCatalog.ReadValues(bytes);
        g_GearCatalog.AddEntry("Wolf");
        EXPECT_EQ(g_GearCatalog.GetEntries().size(), 1u);
    });
}
