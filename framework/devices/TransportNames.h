#pragma once
// The names under which the devices ask a transport for connections and for operations. A transport answers a
// name that it does not know with an inert object.

namespace kiv {

namespace connection {

inline constexpr char kPrint[] = "print";
inline constexpr char kBidi[] = "bidi";
inline constexpr char kAlert[] = "alert";
inline constexpr char kCache[] = "cache";
inline constexpr char kReport[] = "report";
inline constexpr char kDiscovery[] = "discovery";
inline constexpr char kConfiguration[] = "configuration";
inline constexpr char kNull[] = "null";  // the inert one's own

}  // namespace connection

/// The configuration of a device has no names of its own: its visitors bear the properties' descriptors.
namespace visitor {

inline constexpr char kUsb1AdapterParms[] = "usb1AdapterParmsVisitor";
inline constexpr char kUsb1ProtocolParms[] = "usb1ProtocolParmsVisitor";
inline constexpr char kOpenHid[] = "openHidVisitor";
inline constexpr char kRegisterScanHost[] = "registerScanHostVisitor";
inline constexpr char kStartScan[] = "startScanVisitor";
inline constexpr char kTeoj[] = "teojVisitor";
inline constexpr char kSetMaxPacketSize[] = "setMaxPacketSizeVisitor";
inline constexpr char kGetNpaMode[] = "getNpaModeVisitor";
inline constexpr char kNonBlockingWrite[] = "nonBlockingWriteVisitor";
inline constexpr char kStartNpaMode[] = "startNpaModeVisitor";
inline constexpr char kSetNonNpaPrinter[] = "setNonNpaPrinterVisitor";
inline constexpr char kSetNpaWrapMode[] = "setNpaWrapModeVisitor";
inline constexpr char kJobHeader[] = "jobHeaderVisitor";
inline constexpr char kNamePrintJob[] = "namePrintJobVisitor";
inline constexpr char kTeojInfo[] = "teojInfoVisitor";
inline constexpr char kObjectStoreData[] = "objectStoreDataVisitor";
inline constexpr char kFlushPrintBuffer[] = "flushPrintBufferVisitor";
inline constexpr char kCacheData[] = "cacheVisitor";
inline constexpr char kDiscoveryData[] = "discoveryVisitor";
inline constexpr char kXmlData[] = "xmlDataVisitor";
inline constexpr char kNpaData[] = "npaDataVisitor";
inline constexpr char kEscData[] = "escDataVisitor";
inline constexpr char kEscCommand[] = "escCommandVisitor";

}  // namespace visitor

}  // namespace kiv
