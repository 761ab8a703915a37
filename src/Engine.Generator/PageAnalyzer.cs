using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace VelkGame.Engine.Generator;

/// <summary>Reports code that sets or expects a page that the controller doesn't have in its layout.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class PageAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor Fault =
        new("UI0002", "Unknown page", "{0} has no page \"{1}\"", "Layouts", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Fault);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(CheckPage, OperationKind.PropertyReference);
    }

    private static void CheckPage(OperationAnalysisContext context)
    {
        var page = (IPropertyReferenceOperation)context.Operation;
        if (page.Property.Name != "SelectedPage" || page.Instance is not IPropertyReferenceOperation controller) return;
        AttributeData? pages = controller.Property.GetAttributes()
            .FirstOrDefault(attribute => attribute.AttributeClass?.Name == "PagesAttribute");
        if (pages == null) return;
        IEnumerable<IOperation> others = page.Parent switch
        {
            ISimpleAssignmentOperation assignment when assignment.Target == page => GetResults(assignment.Value),
            IBinaryOperation test => GetResults(test.LeftOperand == page ? test.RightOperand : test.LeftOperand),
            IIsPatternOperation test => GetConstants(test.Pattern),
            ISwitchExpressionOperation choice when choice.Value == page => choice.Arms.SelectMany(arm => GetConstants(arm.Pattern)),
            ISwitchOperation choice => choice.Cases.SelectMany(part => part.Clauses).SelectMany(GetConstants),
            _ => []
        };
        foreach (IOperation value in others)
            if (value.ConstantValue is { HasValue: true, Value: string name }
                && !pages.ConstructorArguments[0].Values.Any(known => name.Equals(known.Value)))
                context.ReportDiagnostic(Diagnostic.Create(Fault, value.Syntax.GetLocation(), controller.Property.Name, name));
    }

    /// <summary>Returns the possible results of an expression, such as both branches of a conditional.</summary>
    private static IEnumerable<IOperation> GetResults(IOperation value) => value switch
    {
        IConditionalOperation choice => GetResults(choice.WhenTrue).Concat(GetResults(choice.WhenFalse!)),
        ISwitchExpressionOperation choice => choice.Arms.SelectMany(arm => GetResults(arm.Value)),
        ISimpleAssignmentOperation chain => GetResults(chain.Value),
        _ => [value]
    };

    /// <summary>Returns the constants that a pattern or a case label compares with.</summary>
    private static IEnumerable<IOperation> GetConstants(IOperation pattern) => pattern switch
    {
        ISingleValueCaseClauseOperation clause => [clause.Value],
        IConstantPatternOperation constant => [constant.Value],
        _ => pattern.ChildOperations.SelectMany(GetConstants)
    };
}
