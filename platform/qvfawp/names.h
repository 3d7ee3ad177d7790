// Names of the digital resources and supervisors.
#pragma once

namespace nQVFAW100 {
inline constexpr char kImmedDigPrimName[] = "ImmedDigPrim";
inline constexpr char kHWTimingControllerName[] = "VORMHWTimingController";
inline constexpr char kSWTimingControllerName[] = "VORMSWTimingController";
inline constexpr char kVORMCommRoutingPrimName[] = "VORMCommRoutingPrim";
// The readers register their supervisors under these two strings, so whoever asks for one by name
// must spell it the same way, namespace included.
inline constexpr char kImmedDigReaderSupName[] = "nQVFAW100::tImmedDigReaderSup";
inline constexpr char kDigInputStreamSupName[] = "nQVFAW100::tDigInputStreamSup";
}
