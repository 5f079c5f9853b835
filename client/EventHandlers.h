#pragma once
#include "client/EventSink.h"

namespace kiv {

// Each is made when a client first registers for its kind of event, and stops with the library.

class AlertHandler final : public EventHandler<AlertCallback> {
public:
  static AlertHandler& getInstance();
  static void destroyInstance();
  AlertHandler() { start(); }
  ~AlertHandler() { stop("AlertHandler::stopCallback()"); }

  HRESULT onAlert(DWORD handle, const BYTE* alert, LONG size, LONG clientId) override;

private:
  void deliver(const ClientEvent& event) override;
};

class NotificationHandler final : public EventHandler<NotificationCallback> {
public:
  static NotificationHandler& getInstance();
  static void destroyInstance();
  NotificationHandler() { start(); }
  ~NotificationHandler() { stop("NotificationHandler::stopCallback()"); }

  HRESULT onNotification(DWORD handle, LONG category, LONG id, const BYTE* data, LONG size,
                         LONG clientId) override;

private:
  void deliver(const ClientEvent& event) override;
};

/// A scanner's data comes as a stream of ESC commands. Clients get it command by command, without those that
/// hold scan data if they wish, or as it comes; settings of the product decide.
class AsyncDataHandler final : public EventHandler<AsyncDataCallback> {
public:
  static AsyncDataHandler& getInstance();
  static void destroyInstance();
  AsyncDataHandler();
  ~AsyncDataHandler() { stop("AsyncDataHandler::stopCallbackThread()"); }

  HRESULT onAsyncData(DWORD handle, LONG kind, const BYTE* data, LONG size, LONG clientId,
                      LONG value) override;

private:
  void deliver(const ClientEvent& event) override;
  void deliverCommands(const ClientEvent& event, AsyncDataCallback* client);
  static void call(AsyncDataCallback* client, const ClientEvent& event, const BYTE* bytes, DWORD size);

  DWORD discardsScanData_ = 0;
  DWORD splits_ = 1;
  DWORD calculatesThroughput_ = 0;  // stands among the settings, but nothing goes by it
};

class ReportHandler final : public EventHandler<ReportCallback> {
public:
  static ReportHandler& getInstance();
  static void destroyInstance();
  ReportHandler() { start(); }
  ~ReportHandler() { stop("ReportHandler::stopCallback()"); }

  HRESULT onReport(LONG clientId, DWORD handle, const BYTE* report, LONG size) override;

private:
  void deliver(const ClientEvent& event) override;
};

}  // namespace kiv
