#include "client/login/Login.h"
#include "client/login/LoginStep.h"

namespace Brackwen::Client {

using Dataflow::DataflowBuilder::InConcurrence;
using Dataflow::DataflowBuilder::InSeries;
using Step = Ref<IAsyncActionBlock>;
using enum ELoginFlowStep;

Ref<LoginFlow> CreateLoginFlow(Container& container) {
    const auto services = RefTo(&container);
    const auto login = New<Login>(container);
    const auto stopwatch = New<LoginStopwatch>(container.Resolve<IClock>());
    container.AddInstance(stopwatch);
    const auto step = [&](Task<> (Login::*work)(), LoginStep::Report report) -> Step {
        return New<LoginStep>(
            services, [login, work] { return (login.Get()->*work)(); }, std::move(report));
    };
    const auto reportOnly = [&](LoginStep::Report report) -> Step {
        return New<LoginStep>(services, nullptr, std::move(report));
    };
    const auto ifOnline = [&](ELoginFlowStep number) { return login->IsOnline() ? number : NA; };

    const Step texts =
        step(&Login::LoadTexts, {.Timing = "load_localization", .Number = Load_Localization, .UsualMilliseconds = 16});
    const Step purchases = step(&Login::InitializePurchases, {.Timing = "init_iap"});
    const Step content = InSeries(
        {step(&Login::LoadContent, {.Timing = "load_proto_data", .Number = Load_Proto_Data, .UsualMilliseconds = 8010}),
         reportOnly({.Number = Set_Device_Level_Action_Block})});
    const Step patches =
        step(&Login::InitializePatches,
             {.Timing = "dcc_initialization", .Number = DCC_Initialization, .UsualMilliseconds = 1231});

    // Online, the player signs in first, because the content depends on the account.
    const Step prepare =
        login->IsOnline()
            ? InConcurrence<>(
                  {InConcurrence<>({texts, purchases}),
                   InSeries({step(&Login::Authenticate,
                                  {.Timing = "authentication", .Number = Authentication, .UsualMilliseconds = 213}),
                             InConcurrence<>({content, patches})})})
            : InSeries({InConcurrence<>({texts, content, purchases}),
                        step(&Login::StartOfflineServer, {.Timing = "create_offline_server"}),
                        reportOnly({.Timing = "authentication"}), patches});

    const Step session = InSeries({
        step(&Login::CreateSession,
             {.Timing = "create_session", .Number = ifOnline(Create_Session), .UsualMilliseconds = 599}),
        step(&Login::AnnounceSession, {.Number = Broadcast_Session_Created_Event_Action_Block}),
        reportOnly({.Number = Config_Env_Action_Block}),
        step(&Login::LoadAndHostPlayer,
             {.Timing = "load_simulation", .Number = Load_Simulation, .UsualMilliseconds = 78}),
        step(&Login::ReportSession, {.Timing = "host_simulation", .Number = Host_Simulation, .UsualMilliseconds = 42}),
        step(&Login::InitializeAudio, {.Number = Init_Audio_Action_Block}),
        step(&Login::LoadSessionAssets,
             {.Timing = "load_session_assets", .Number = Load_Session_Assets, .UsualMilliseconds = 37}),
        step(&Login::InitializeSessionSystems, {.Timing = "init_session_systems", .Number = Init_Session_Systems}),
    });

    const Step handlers = step(
        &Login::PopulateCommandHandlers,
        {.Timing = "populate_sim_command_handlers", .Number = Populate_Sim_Command_Handlers, .UsualMilliseconds = 89});
    const Step extras = InConcurrence<>({
        step(&Login::FetchPassProgress, {.Timing = "load_zidor_pass"}),
        step(&Login::FetchOfferAttributes, {.Timing = "load_rolling_offer_user_attribute"}),
        step(&Login::CheckForDeepLink, {.Timing = "after_create_session"}),
    });

    return New<LoginFlow>(InSeries({
        New<LoginStep>(
            services,
            [stopwatch] {
                stopwatch->Start();
                return CompletedTask();
            },
            LoginStep::Report{.Number = Start_Timing_Action_Block}),
        step(&Login::RetrieveClientConfig, {.Number = ifOnline(Retrieve_Client_Config)}),
        reportOnly({.Timing = "configure_systems_for_session", .Number = Config_System_For_Session}),
        InConcurrence<>({
            step(&Login::LoadInitialAssets, {.Number = Load_Initial_Assets}),
            InSeries({prepare, InConcurrence<>({handlers, session}), extras, step(&Login::WaitForProducts, {}),
                      step(&Login::StartPreload, {.Number = Start_Preload_Action_Block})}),
        }),
        reportOnly({.Timing = "enter_metagame", .Number = Enter_Metagame}),
    }));
}

} // namespace Brackwen::Client
