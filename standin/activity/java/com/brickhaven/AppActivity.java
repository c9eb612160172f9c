package com.brickhaven;

import java.util.ArrayList;
import java.util.List;

/** The app around the library, in small: remembers what the game asks for. */
public class AppActivity {
    private static final List<String> calls = new ArrayList<>();

    public static native void setEditImageCpp(String base64);

    public static native void setCristalKakinCpp(String signedData, String signature, int chargeLogId);

    /** All calls since the last time, a line each. */
    public static String takeCalls() {
        String text = String.join("\n", calls);
        calls.clear();
        return text;
    }

    /** The store answers on a thread of its own. */
    public static void completePurchase(String signedData) throws InterruptedException {
        Thread store = new Thread(() -> setCristalKakinCpp(signedData, "signed \uD83D\uDD11", 77));
        store.start();
        store.join();
    }

    static void onOpenURL(String url) {
        calls.add("open " + url);
    }

    static void onsaveScreenCapture(String path) {
        calls.add("capture " + path);
    }

    static int ongetDiskSpace() {
        return 4096;
    }

    static void requestPurchasing(String product, String sessionId, String sessionKey, String loginId,
            String apiBase, int crystalId, int chargeLogId) {
        calls.add(String.join(" ", "buy", product, sessionId, sessionKey, loginId, apiBase) + " " + crystalId + " "
                + chargeLogId);
    }

    static boolean startPerchase(int chargeLogId) {
        calls.add("pending " + chargeLogId);
        return true;
    }

    static void showLocalNotification(String text, int seconds, int tag) {
        calls.add("notify " + text + " " + seconds + " " + tag);
    }

    static void cancelLocalNotification(int tag) {
        calls.add("cancel " + tag);
    }

    static void onopenPhotoLibrary() {
        calls.add("photo");
    }

    /** Counts characters as a reader does: an emoji is one. */
    static void tweet(String text) {
        calls.add("tweet " + text + " " + text.codePointCount(0, text.length()));
    }

    static String getCurrentCountry() {
        return "JP \uD83C\uDDEF\uD83C\uDDF5";
    }

    static void openMailer(String subject, String body) {
        throw new IllegalStateException("no mailer here");
    }

    static boolean openLine(String text) {
        calls.add("line " + text);
        return !text.isEmpty();
    }
}
