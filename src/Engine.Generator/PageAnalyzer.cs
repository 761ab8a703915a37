using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace VelkGame.Engine.Generator;

/// <summary>Reports an error if code selects or checks for a controller page that doesn't exist in the layout.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class PageAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor UnknownPage =
        new("UI0002", "Unknown page", "{0} has no page \"{1}\"", "Layouts", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(UnknownPage);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(CheckPage, OperationKind.PropertyReference);
    }

    /// <summary>
    /// Checks the page names that code assigns to a controller's selected page or compares with it. The controller's attribute
    /// lists the pages that exist.
    /// </summary>
    private static void CheckPage(OperationAnalysisContext context)
    {
        var page = (IPropertyReferenceOperation)context.Operation;
        if (page.Property.Name != "SelectedPage" || page.Instance is not IPropertyReferenceOperation controller) return;

        AttributeData? pages = controller.Property.GetAttributes()
            .FirstOrDefault(attribute => attribute.AttributeClass?.Name == "PagesAttribute");
        if (pages == null) return;

        foreach (IOperation value in GetRelatedValues(page))
        {
            if (value.ConstantValue is not { HasValue: true, Value: string name }) continue;

            bool exists = pages.ConstructorArguments[0].Values.Any(known => name.Equals(known.Value));
            if (exists) continue;
            context.ReportDiagnostic(Diagnostic.Create(UnknownPage, value.Syntax.GetLocation(), controller.Property.Name, name));
        }
    }

    /// <summary>Returns all values that are assigned to a property or compared with it.</summary>
    private static IEnumerable<IOperation> GetRelatedValues(IPropertyReferenceOperation property) => property.Parent switch
    {
        ISimpleAssignmentOperation assignment when assignment.Target == property => GetResults(assignment.Value),
        IBinaryOperation binary => GetResults(binary.LeftOperand == property ? binary.RightOperand : binary.LeftOperand),
        IIsPatternOperation isPattern => GetConstants(isPattern.Pattern),
        ISwitchExpressionOperation expression when expression.Value == property =>
            expression.Arms.SelectMany(arm => GetConstants(arm.Pattern)),
        ISwitchOperation statement => statement.Cases.SelectMany(section => section.Clauses).SelectMany(GetConstants),
        _ => []
    };

    /// <summary>Returns the possible results of an expression, such as both branches of a conditional.</summary>
    private static IEnumerable<IOperation> GetResults(IOperation value) => value switch
    {
        IConditionalOperation conditional => GetResults(conditional.WhenTrue).Concat(GetResults(conditional.WhenFalse!)),
        ISwitchExpressionOperation expression => expression.Arms.SelectMany(arm => GetResults(arm.Value)),
        ISimpleAssignmentOperation assignment => GetResults(assignment.Value),
        _ => [value]
    };

    /// <summary>Returns the constants in a pattern or a case label.</summary>
    private static IEnumerable<IOperation> GetConstants(IOperation pattern) => pattern switch
    {
        ISingleValueCaseClauseOperation clause => [clause.Value],
        IConstantPatternOperation constant => [constant.Value],
        _ => pattern.ChildOperations.SelectMany(GetConstants)
    };
}
