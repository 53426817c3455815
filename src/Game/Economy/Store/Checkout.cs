namespace Quorvanta.Game.Economy.Store;

internal enum PaymentOutcome { Granted, Refused, Unanswered }

/// <summary>
/// Takes a payment so that the game may die at any moment: a note is on the disk before the store is asked, and it goes in the
/// same frame in which the goods arrive.
/// </summary>
/// <param name="onGranted">Gets the note and the store's transaction id, once the goods are on the disk.</param>
internal sealed class Checkout(PurchaseTransactionProcessor processor, Action<PurchaseNote, string> onGranted)
{
    private const double SecondsToNextInquiry = 5;

    private Task _running = Task.CompletedTask;
    private PurchaseNote? _unanswered;

    /// <summary>Asks about the purchase that was left open, if there is one. While the store is being asked, it waits for that.</summary>
    public Task SettleAsync()
    {
        if (_running.IsCompleted && StoreClient.HasAddress && PurchaseNote.Pending is { } note)
            _running = ConcludeAsync(note, StoreClient.InquireAsync(note));
        return _running;
    }

    /// <summary>Call it right after <see cref="SettleAsync"/> has ended. While that has left a note, nothing new is bought.</summary>
    public Task<PaymentOutcome> PayAsync(PurchaseNote note)
    {
        if (PurchaseNote.Pending is not null)
            return Task.FromResult(PaymentOutcome.Unanswered);

        Task<PaymentOutcome> payment = NoteAndBuyAsync(note);
        _running = payment;
        return payment;
    }

    private static void LogUnsaved(Exception failure) => MyDebug.LogException(failure, "A purchase could not be saved.");

    private async Task<PaymentOutcome> NoteAndBuyAsync(PurchaseNote note)
    {
        PurchaseNote.Pending = note;
        if (await App.Current.Store.TryCommitAsync(LogUnsaved))
            return await ConcludeAsync(note, StoreClient.BuyAsync(note));

        PurchaseNote.Pending = null;
        return PaymentOutcome.Refused;
    }

    /// <summary>Ever later, until that purchase is settled by this or another way.</summary>
    private async Task AskAgainAsync(PurchaseNote unanswered)
    {
        for (double pause = SecondsToNextInquiry; ; pause *= 2)
        {
            await Wait.RealSeconds(pause);
            if (PurchaseNote.Pending != unanswered)
                return;
            await SettleAsync();
        }
    }

    private async Task<PaymentOutcome> ConcludeAsync(PurchaseNote note, Task<StoreClient.Answer?> asking)
    {
        if (await asking is not { } answer)
        {
            // Each inquiry without an answer comes here too.
            if (_unanswered != note)
                AskAgainAsync(_unanswered = note).Forget();
            return PaymentOutcome.Unanswered;
        }

        PurchaseNote.Pending = null;
        if (!answer.Bought)
            return PaymentOutcome.Refused;

        ShopItemModel item = note.ToItem();
        processor.HandlePurchaseItems(item, note.AttemptId);
        processor.RunPostGrantActions(item);

        // If this commit fails, the disk holds either the note or the goods, also in the spare copy. If it is the note, the next start asks
        // the store again.
        await App.Current.Store.TryCommitAsync(LogUnsaved);
        onGranted(note, answer.TransactionId!);
        return PaymentOutcome.Granted;
    }
}
