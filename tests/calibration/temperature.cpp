#include "source/qvtarvr/dravik/zevra/tDriverClient.h"
#include "tests/calibration/tCalibrationBench.h"

using namespace nQVUJP100;
using namespace nQVUJR100;
using nQVSEK100::iCalibrationTemperature;

namespace {
struct tThermometer {
    explicit tThermometer(const tModel& model) : board(model)
    {
        board.board.faults = {};
        board.board.setTemperature(37.5);
        board.ai.destroyRuntime(status); // the sensor needs the inputs
        client.initialize(board.driver, status);
        sensor = nQVBRQ100::cast<iCalibrationTemperature>(
            client.getInterface(iCalibrationTemperature::staticGetClass(status.code), status));
        EXPECT_EQ(status.code, 0);
    }
    tCalibrationBench board;
    tStatus2& status = board.status;
    tDriverClient client;
    iCalibrationTemperature* sensor = nullptr;
};

TEST(boardTemperature, comesFromTheSelfCalibrationWhateverSectionIsSelected)
{
    tThermometer bench(kModelQ318);
    bench.board.selectSection(nQVUJP100::kExternalCalibrationSection);
    bench.board.eeprom.writeCalibrationFloat({kGainItem, kCalibratedInputs, 0, kRange10V, 0}, 1.0F,
                                             bench.status);
    bench.board.eeprom.disconnect(bench.status);
    for (int i = 0; i < 2; ++i) EXPECT_NEAR(bench.sensor->getTemperature(bench.status), 37.5, 0.05);
    EXPECT_EQ(bench.status.code, 0);
}

TEST(boardTemperature, needsASensor)
{
    tThermometer bench(kModelQ301);
    EXPECT_EQ(bench.sensor->getTemperature(bench.status), 0.0);
    EXPECT_EQ(bench.board.takeCode(), -200338);
}

TEST(boardTemperature, isNotThereWhileSomebodyElseIsConnectedToTheEEPROM)
{
    tThermometer bench(kModelQ318);
    EXPECT_EQ(bench.sensor->getTemperature(bench.status), 0.0);
    EXPECT_EQ(bench.board.takeCode(), -50103);
}

TEST(boardTemperature, isZeroOnASimulatedBoard)
{
    tStatus2 status;
    nQVDOSK120::tDriverProxy driver(kDevice, status);
    tLM50CalibrationTemperature sensor(driver, nullptr, nullptr, true, status);
    EXPECT_EQ(sensor.getTemperature(status), 0.0);
    EXPECT_EQ(status.code, 0);
}
}
