package com.brickhaven;

/** The store's side of a purchase. */
public class IabHelper {
    static boolean getResultFlag() {
        return true;
    }

    static boolean getReceipt() {
        return true;
    }

    static boolean getSignature() {
        return false;
    }
}
